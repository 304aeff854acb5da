/*
 * Sells a package of points. The package becomes a `Purchase`, which `pay` leads through the
 * choice of a method and the payment. Its `order` step runs after that choice and returns a bill
 * whose `open` function starts the actual payment, so ordering and opening stay separate steps.
 */
import { ApiError } from "../../api/ApiError";
import {
  getActivePackages,
  getNimboH5PayUrl,
  getNimboWxAppPayParams,
  type PayMethod,
  type RechargePackage,
} from "../../api/orders";
import { CustomSnackBar } from "../../ui/CustomSnackBar";
import { UrlOpen } from "../../ui/UrlOpen";
import { RecordsSheet } from "../records/RecordsSheet";
import { weChat } from "../weChat/weChat";
import { pay } from "./pay";
import type { Bill } from "./Payment";
import type { Purchase } from "./Purchase";

/** Tells whether the payment is confirmed. */
export async function buyPoints(chosen: RechargePackage): Promise<boolean> {
  const end = await pay(purchaseOf(chosen));
  // The payment may still arrive after the wait, so the person is sent to the records instead of
  // being told of a failure.
  if (end === "overdue") {
    CustomSnackBar.showNotice("提示", "支付结果查询超时，请稍后到积分明细查看");
    void RecordsSheet.show("points");
  }
  return end === "paid";
}

function purchaseOf(chosen: RechargePackage): Purchase {
  const { price, points } = chosen;
  return {
    title: "充值额度",
    price,
    methods: ["alipay", "wechat"],
    gain: `${points}积分已到账`,
    async order(method, once) {
      await requireOffered(chosen);
      return orderPackage(chosen.ruleId, method, once);
    },
  };
}

async function orderPackage(ruleId: number, method: PayMethod, once: string): Promise<Bill> {
  // Each method other than "wechat" takes the web page below. `purchaseOf` offers only "alipay"
  // besides it.
  if (method === "wechat") {
    const parameters = await getNimboWxAppPayParams(ruleId, once);
    return { orderId: parameters.orderId, open: () => weChat.pay(parameters) };
  }
  const { orderId, url, amount } = await getNimboH5PayUrl(ruleId, once);
  return { orderId, amount, open: () => UrlOpen.openUrl(url) };
}

/** The person may have seen an old list of packages. */
async function requireOffered({ ruleId, price, points }: RechargePackage): Promise<void> {
  const offered = (await getActivePackages()).find((each) => each.ruleId === ruleId);
  // A package that is gone fails the first comparison, because its price is undefined. So
  // `offered` exists wherever its points are read.
  if (offered?.price !== price || offered.points !== points)
    throw new ApiError("该充值额度已更新，请重新选择");
}
