/*
 * Builds the body that a purchase sends and turns its answer into a `Receipt`, so that callers can
 * switch on one status. Refusals for something already owned become a receipt as well; other
 * failures are thrown on.
 */
import type { RecordReader } from "../kernel/RecordReader";
import { refusesWith } from "./ApiError";
import { checkedPayAddress, type PayMethod } from "./orders";

export interface PurchaseTerms {
  readonly method: PayMethod;
  /** The same for all items that are paid together. */
  readonly checkoutId: string;
}

interface Order {
  readonly orderId: string;
  /** In yuan. Missing if the server names none. */
  readonly amount: number | undefined;
}

export type Receipt =
  | { readonly status: "owned" | "cancelled" }
  | { readonly status: "failed" }
  | ({ readonly status: "completed" } & Partial<Order>)
  | ({ readonly status: "pending"; readonly paymentUrl: string } & Order)
  | {
      readonly status: "unknown";
      /** The server's own word for the status, or "". */
      readonly word: string;
    };

const ALREADY_OWNED = /已经?拥有|already own/;

export const bodyOfTerms = ({ method, checkoutId }: PurchaseTerms) => ({
  payment_method: method,
  checkout_id: checkoutId,
});

/**
 * Takes the promise, not its result, so that a refused request rejects inside the `try` and can
 * still become "owned".
 */
export async function receiptOf(answer: Promise<RecordReader>): Promise<Receipt> {
  try {
    const record = await answer;
    const word = record.text("status");
    const order = { orderId: record.text("order_id"), amount: record.optionalNumber("amount") };
    const paymentUrl = record.filledText("payment_url");
    // An answer without a status but with a payment address counts as pending. Capitals don't
    // matter: "PAID" ends as "completed".
    const status = word.toLowerCase() || (paymentUrl ? "pending" : "");
    switch (status) {
      case "paid":
      case "completed":
        return { status: "completed", ...order };
      case "pending":
        return { status: "pending", ...order, paymentUrl: checkedPayAddress(paymentUrl) };
      case "cancelled":
      case "failed":
        return { status };
      default:
        // Keeps the word as the server spelled it, not the lower-cased one.
        return { status: "unknown", word };
    }
  } catch (failure) {
    if (refusesWith(failure, ALREADY_OWNED)) return { status: "owned" };
    throw failure;
  }
}
