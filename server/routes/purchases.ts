/*
 * Buys one ware for the caller from the optional payment fields of a request, and describes the
 * sale in the form that clients expect.
 */
import type { FastifyRequest } from "fastify";
import type { Backend } from "../Backend";
import type { PayMethod } from "../economy/Orders";
import { payAddress } from "../economy/payPage";
import { Fields } from "../Fields";
import type { Ware } from "../market/Market";

const PAY_METHODS: readonly PayMethod[] = ["alipay", "wechat", "unionpay", "apple_pay"];

export function buyWare(backend: Backend, request: FastifyRequest, ware: Ware, title: string) {
  const body = new Fields(request.body ?? {});
  const asked = body.optionalText("payment_method", 20);
  // An unknown or missing method isn't refused but falls back to alipay.
  const method = PAY_METHODS.find((each) => each === asked) ?? "alipay";
  // An empty text becomes undefined, so it can't be taken for an id that several purchases share.
  const checkoutId = body.optionalText("checkout_id", 64) || undefined;
  const sale = backend.shop.buy(backend.caller(request), ware, title, { method, checkoutId });
  // A sale that still has a state waits for payment and gets the address of its payment page.
  // Otherwise it is completed, and spreading the empty value adds no payment_url at all.
  return {
    order_id: sale.id,
    amount: sale.yuan,
    status: sale.state ? "pending" : "completed",
    ...(sale.state && { payment_url: payAddress(sale.id, request) }),
  };
}
