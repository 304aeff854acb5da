import { makeAutoObservable, observableRef } from "mobx";
import type { PayMethod } from "../../api/orders";
import type { Scope } from "../../kernel/Scope";
import { type CartItem, priceOf, sumOf } from "../../saved/CartController";
import { buyWares, joined, type Outcome } from "../../services/market/buyWares";
import { orderTracker } from "../../services/payment/orderTracker";
import type { Purchase } from "../../services/payment/Purchase";
import { UrlOpen } from "../../ui/UrlOpen";

/** "paid": as the order's news say. "cancelled": given up on the payment page. */
export type LineState = Outcome["status"] | "paid" | "cancelled";

type Due = Extract<Outcome, { status: "pending" }>;

const ORDERED = {
  pending: "pending",
  paid: "paid",
  cancelled: "cancelled",
  failed: "refused",
} as const;
const BOUGHT: readonly LineState[] = ["paid", "completed", "owned"];

/** One go at buying what is in the cart. Its lines follow the news of their orders. */
export class Checkout {
  /** In the cart's order. */
  outcomes: readonly Outcome[] = [];
  /** What is due may have been paid: the server was asked, and didn't answer. */
  isUnheard = false;

  constructor(
    readonly lines: readonly CartItem[],
    private readonly method: PayMethod,
    /** While it lasts, somebody shows how the orders end. */
    readonly scope: Scope,
  ) {
    makeAutoObservable(this, { outcomes: observableRef, lines: false, scope: false });
  }

  stateOf(outcome: Outcome): LineState {
    return this.isUnheard && isDue(outcome) ? "unclear" : latestStateOf(outcome);
  }

  get bought(): readonly Outcome[] {
    return this.outcomes.filter((outcome) => BOUGHT.includes(latestStateOf(outcome)));
  }

  /** What waits for its payment, as far as anybody here knows. */
  get due(): readonly Due[] {
    return this.outcomes.filter(isDue);
  }

  /** What isn't bought, and waits for nothing. */
  get failed(): readonly Outcome[] {
    return this.outcomes.filter((outcome) => !this.bought.includes(outcome) && !isDue(outcome));
  }

  /** It was the person's before, perhaps by another device: nothing was paid here. */
  get wasOwned(): boolean {
    return this.outcomes.every(({ status }) => status === "owned");
  }

  /** The person gave all of it up. */
  get isCancelled(): boolean {
    return this.outcomes.every((outcome) => latestStateOf(outcome) === "cancelled");
  }

  async buy(): Promise<void> {
    this.take(await buyWares(this.lines, this.method));
  }

  /** All that is due, as one thing to pay. */
  get purchase(): Purchase {
    return {
      title: "购物车",
      price: sumOf(this.due.map(({ ware }) => priceOf(ware))),
      methods: [this.method],
      order: () => this.bill(),
    };
  }

  /** The payment's end says nothing of the other orders that were paid with it. */
  async learnEnds(): Promise<void> {
    // Once more, since an answer can be lost.
    const isHeard = (await this.hearOfDue()) || (await this.hearOfDue());
    this.note(isHeard);
  }

  /** Whether the server told of each order. */
  private async hearOfDue(): Promise<boolean> {
    const ends = await Promise.all(this.due.map(({ orderId }) => orderTracker.check(orderId)));
    return !ends.includes(undefined);
  }

  private note(isHeard: boolean): void {
    this.isUnheard = !isHeard;
  }

  private async bill() {
    // Another device may have paid what is due, or given it up.
    await this.hearOfDue();
    // Who turned back on the payment page and then wants to pay after all needs new orders.
    const unpaid = this.failed.filter(({ status }) => status === "pending");
    if (unpaid.length > 0) await this.buyAgain([...unpaid, ...this.due]);
    const { due } = this;
    const [first] = due;
    if (!first) return undefined;
    return {
      orderId: first.orderId,
      amount: sumOf(due.map(({ amount }) => amount)),
      open: () => UrlOpen.openUrl(first.paymentUrl),
    };
  }

  private async buyAgain(outcomes: readonly Outcome[]): Promise<void> {
    const wares = outcomes.map(({ ware }) => ware);
    this.take(joined(this.outcomes, await buyWares(wares, this.method)));
  }

  private take(outcomes: readonly Outcome[]): void {
    this.outcomes = outcomes;
    for (const { orderId } of this.due) this.scope.add(orderTracker.watch(orderId));
  }
}

function latestStateOf(outcome: Outcome): LineState {
  if (outcome.status !== "pending") return outcome.status;
  return ORDERED[orderTracker.statusOf(outcome.orderId)];
}

const isDue = (outcome: Outcome): outcome is Due => latestStateOf(outcome) === "pending";
