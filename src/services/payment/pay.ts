import { session } from "../../api/Session";
import type { Purchase } from "./Purchase";
import { RechargePaymentDialog } from "./RechargePaymentDialog";
import { RechargePaymentSession } from "./RechargePaymentSession";

/**
 * Returns "overdue" if no result has come in time. Undefined means that the app knows of no payment, for
 * example because the person gave up.
 */
export async function pay(purchase: Purchase): Promise<"paid" | "overdue" | undefined> {
  if (!session.requireLogin()) return undefined;
  const method = await RechargePaymentDialog.show(purchase);
  if (!method) return undefined;
  const end = await RechargePaymentSession.show(purchase, method);
  return end === "otherWay" ? pay(purchase) : end;
}
