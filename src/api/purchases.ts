import type { RecordReader } from "../kernel/RecordReader";
import { ApiError } from "./ApiError";
import { checkedPayAddress, type PayMethod } from "./orders";

export interface PurchaseTerms {
  readonly method: PayMethod;
  /** The same for all items that are paid together. */
  readonly checkoutId: string;
}

export type Receipt =
  | { readonly status: "owned" }
  | { readonly status: "completed"; readonly orderId: string; readonly amount: number }
  | {
      readonly status: "pending";
      readonly orderId: string;
      /** In yuan. */
      readonly amount: number;
      readonly paymentUrl: string;
    }
  | { readonly status: "failed" };

const DONE = ["paid", "completed", ""];
const ALREADY_OWNED = /已经?拥有|already own/;

export const bodyOfTerms = ({ method, checkoutId }: PurchaseTerms) => ({
  payment_method: method,
  checkout_id: checkoutId,
});

export async function receiptOf(answer: Promise<RecordReader>): Promise<Receipt> {
  try {
    const record = await answer;
    const status = record.text("status").toLowerCase();
    const order = {
      orderId: record.text("order_id"),
      amount: record.optionalNumber("amount") ?? 0,
    };
    if (DONE.includes(status)) return { status: "completed", ...order };
    if (status !== "pending") return { status: "failed" };
    const paymentUrl = checkedPayAddress(record.filledText("payment_url"));
    return { status, ...order, paymentUrl };
  } catch (failure) {
    if (failure instanceof ApiError && ALREADY_OWNED.test(failure.message))
      return { status: "owned" };
    throw failure;
  }
}
