/*
 * Orders wares one after another and tells how each of them ended. `buyWares` puts them under one
 * checkout id and passes each to `buy`, which turns the receipt or failure from `order` into an
 * outcome. Pending orders go to the order tracker, and wares that are already paid or owned are
 * noted as bought. If any outcome is unclear, the pending wares are ordered again under a new
 * checkout, and `joined` merges both rounds.
 */
import { ApiError, isPassing, messageOf } from "../../api/ApiError";
import { askTwice } from "../../api/askTwice";
import { getUserAccessibleFaces, purchaseFace } from "../../api/faces";
import type { PayMethod } from "../../api/orders";
import type { PurchaseTerms, Receipt } from "../../api/purchases";
import { fetchScriptDetail, purchaseScript } from "../../api/scriptMarket";
import { session } from "../../api/Session";
import { type CartItem, cart, isSameWare, priceOf } from "../../saved/CartController";
import { orderTracker } from "../payment/orderTracker";
import { noteBought } from "./noteBought";

/** "unclear": there may be an order, for example if the answer was lost. */
export type Outcome = { readonly ware: CartItem } & (
  | Exclude<Receipt, { status: "failed" | "unknown" }>
  | {
      readonly status: "refused" | "unclear";
      readonly reason: string;
      /** The server's own word for the status. */
      readonly word?: string;
    }
);

type Due = Extract<Receipt, { status: "pending" }>;

const CALLS = { face: purchaseFace, script: purchaseScript };
/**
 * Tells whether the person has the ware already. Like `CALLS`, it is indexed by the ware's type,
 * so a new type needs an entry in both.
 */
const LOOK_UP = {
  face: async (id: string) => (await getUserAccessibleFaces()).some((face) => face.id === id),
  script: async (id: string) => (await fetchScriptDetail(id)).isPurchased === true,
};

export async function buyWares(
  wares: readonly CartItem[],
  method: PayMethod,
  buyer = session.currentUser?.id,
): Promise<Outcome[]> {
  const terms = { method, checkoutId: crypto.randomUUID() };
  const outcomes: Outcome[] = [];
  for (const ware of wares) outcomes.push(await buy(ware, terms, buyer));

  // After a lost answer, the checkout may contain an unknown order, so the known ones move to a new checkout.
  if (!outcomes.some(({ status }) => status === "unclear")) return outcomes;
  // If A and C are pending and B is unclear, A and C are ordered again and B keeps its outcome.
  // The unclear ware drops out, so each further round is shorter and the recursion ends.
  const due = outcomes.filter(({ status }) => status === "pending").map(({ ware }) => ware);
  return due.length > 0 ? joined(outcomes, await buyWares(due, method, buyer)) : outcomes;
}

/**
 * Keeps the order and length of `outcomes`, and replaces just those whose ware also occurs in
 * `newer`.
 */
export function joined(outcomes: readonly Outcome[], newer: readonly Outcome[]): Outcome[] {
  return outcomes.map(
    (outcome) => newer.find(({ ware }) => isSameWare(ware, outcome.ware)) ?? outcome,
  );
}

async function buy(ware: CartItem, terms: PurchaseTerms, buyer?: string): Promise<Outcome> {
  // Checked for each ware, since another person may sign in between two orders. The remaining
  // wares are then refused without a request.
  if (session.currentUser?.id !== buyer) return { ware, status: "refused", reason: "请重新结算" };
  try {
    const receipt = await order(ware, terms, buyer);
    const { status } = receipt;
    if (status === "failed") return { ware, status: "refused", reason: "支付失败" };
    if (status === "unknown")
      return { ware, status: "unclear", reason: "还没有确认是否购买成功", word: receipt.word };
    if (status === "pending") await noteOrder(ware, receipt);
    else if (status !== "cancelled") await noteBought(ware);
    return { ware, ...receipt };
  } catch (failure) {
    // Only an answer with a status that isn't passing proves that there is no order. After a lost
    // connection there may be one, so that is "unclear".
    const isRefusal = failure instanceof ApiError && failure.status && !isPassing(failure);
    return { ware, status: isRefusal ? "refused" : "unclear", reason: messageOf(failure) };
  }
}

function order(ware: CartItem, terms: PurchaseTerms, buyer?: string): Promise<Receipt> {
  // Made outside the callback, so that a repeated call carries the same id and doesn't pose as a
  // second purchase.
  const once = crypto.randomUUID();
  return askTwice(async () => {
    requireBuyer(buyer);
    const receipt = await CALLS[ware.type](ware.id, terms, once);
    const isBought = receipt.status === "unknown" && (await isTheirs(ware, receipt.word));
    // The person may have changed during the requests, and the result mustn't be noted for
    // somebody else.
    requireBuyer(buyer);
    return isBought ? { status: "completed" } : receipt;
  });
}

/** Some servers don't tell how a purchase ended. */
async function isTheirs(ware: CartItem, word: string): Promise<boolean> {
  if (!word && priceOf(ware) === 0) return true;
  return LOOK_UP[ware.type](ware.id).catch(() => false);
}

function requireBuyer(buyer: string | undefined): void {
  session.insistOn(buyer, "请重新结算");
}

async function noteOrder(ware: CartItem, { orderId, amount }: Due): Promise<void> {
  await orderTracker.follow(orderId, { ware: { id: ware.id, type: ware.type } });
  // The server's amount wins over the price in the cart if the two differ.
  if (amount !== undefined && amount !== priceOf(ware)) await cart.changePrice(ware, amount);
}
