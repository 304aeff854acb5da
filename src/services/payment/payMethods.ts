/*
 * Gives each way to pay the title and icon that the payment sheet shows, and its record type makes
 * a new `PayMethod` without an entry fail to compile.
 */
import type { PayMethod } from "../../api/orders";
import alipay from "./assets/alipay.svg";
import applePay from "./assets/applePay.svg";
import paypal from "./assets/paypal.svg";
import unionpay from "./assets/unionpay.svg";
import wechat from "./assets/wechat.svg";

export const payMethods: Record<PayMethod, { title: string; icon: string }> = {
  alipay: { title: "支付宝", icon: alipay },
  wechat: { title: "微信支付", icon: wechat },
  paypal: { title: "PayPal", icon: paypal },
  unionpay: { title: "银联支付", icon: unionpay },
  apple_pay: { title: "Apple Pay", icon: applePay },
};
