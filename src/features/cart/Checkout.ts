import { makeAutoObservable, observableRef } from "mobx";
import type { PayMethod } from "../../api/orders";
import type { Scope } from "../../kernel/Scope";
import { type CartItem, priceOf, sumOf } from "../../saved/CartController";
import { buyWares, joined, type Outcome } from "../../services/market/buyWares";
import { orderTracker } from "../../services/payment/orderTracker";
import type { Purchase } from "../../services/payment/Purchase";
import { UrlOpen } from "../../ui/UrlOpen";

export type LineState = Outcome["status"] | "paid" | "cancelled";

type Due = Extract<Outcome, { status: "pending" }>;

const ORDERED = {
  pending: "pending",
  paid: "paid",
  cancelled: "cancelled",
  failed: "refused",
} as const;
const BOUGHT: readonly LineState[] = ["paid", "completed", "owned"];

export class Checkout {
  outcomes: readonly Outcome[] = [];
  /** Whether `checkOrders` got no answer about some of the unpaid orders. They may have been paid by now. */
  isUnanswered = false;

  constructor(
    readonly lines: readonly CartItem[],
    private readonly method: PayMethod,
    /** While this scope lasts, `orderTracker` shows no messages about the orders. */
    readonly scope: Scope,
  ) {
    makeAutoObservable(this, { outcomes: observableRef, lines: false, scope: false });
  }

  stateOf(outcome: Outcome): LineState {
    return this.isUnanswered && isDue(outcome) ? "unclear" : latestStateOf(outcome);
  }

  get bought(): readonly Outcome[] {
    return this.outcomes.filter((outcome) => BOUGHT.includes(latestStateOf(outcome)));
  }

  /** The items whose orders still have to be paid, as far as this tab knows. */
  get due(): readonly Due[] {
    return this.outcomes.filter(isDue);
  }

  get failed(): readonly Outcome[] {
    return this.outcomes.filter((outcome) => !this.bought.includes(outcome) && !isDue(outcome));
  }

  get wasOwned(): boolean {
    return this.outcomes.every(({ status }) => status === "owned");
  }

  get isCancelled(): boolean {
    return this.outcomes.every((outcome) => latestStateOf(outcome) === "cancelled");
  }

  async buy(): Promise<void> {
    this.take(await buyWares(this.lines, this.method));
  }

  get purchase(): Purchase {
    return {
      title: "购物车",
      price: sumOf(this.due.map(({ ware }) => priceOf(ware))),
      methods: [this.method],
      order: () => this.bill(),
    };
  }

  async checkOrders(): Promise<void> {
    // Asks a second time if a request failed.
    const isAnswered = (await this.askAboutDue()) || (await this.askAboutDue());
    this.note(isAnswered);
  }

  private async askAboutDue(): Promise<boolean> {
    const ends = await Promise.all(this.due.map(({ orderId }) => orderTracker.check(orderId)));
    return !ends.includes(undefined);
  }

  private note(isAnswered: boolean): void {
    this.isUnanswered = !isAnswered;
  }

  private async bill() {
    // Another device may have paid or cancelled the due orders.
    await this.askAboutDue();
    // If an order was cancelled or failed, repeats all unpaid orders, so that they can be paid together.
    const unpaid = this.failed.filter(({ status }) => status === "pending");
    if (unpaid.length > 0) await this.buyAgain([...unpaid, ...this.due]);
    const { due } = this;
    const [first] = due;
    if (!first) return undefined;
    return {
      orderId: first.orderId,
      amount: sumOf(due.map(({ amount, ware }) => amount ?? priceOf(ware))),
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
