import { makeAutoObservable, observableRef } from "mobx";
import { ApiError, isPassing, messageOf } from "../../api/ApiError";
import type { OrderStatus } from "../../api/orders";
import { RequestKey } from "../../kernel/RequestKey";
import { Scope } from "../../kernel/Scope";
import { appLifecycle } from "../../platform/appLifecycle";
import { devLog } from "../devLog";
import { type Goods, orderTracker } from "./orderTracker";

/** An order, and the way to where it is paid. */
export interface Bill extends Goods {
  /** Missing where the server gives nothing but a page: what is paid there, the app never learns. */
  readonly orderId: string | undefined;
  /** What the server asks for, in yuan, where it says so. */
  readonly amount?: number | undefined;
  /** Answers whether the payment app or page opened. */
  readonly open: () => boolean;
}

/**
 * "closed": the payment page waits for a tap, since the browser kept it from opening by itself or the
 * price isn't the one agreed to. "overdue": nobody knows yet how it ended, and the order is followed on
 * without this payment. "handedOver": the page is open, and there is no order to follow. "paid": there was
 * nothing left to pay.
 */
type Stage = "ordering" | "waiting" | "closed" | "overdue" | "handedOver" | "paid";

export type PaymentState = Stage | Exclude<OrderStatus, "pending">;

const PATIENCE_MS = 30_000;

/** One wish to pay, as a dialog shows it. It may end before its order does. */
export class Payment {
  readonly scope = new Scope();
  /** Why no order came about. */
  failure: string | undefined = undefined;
  /** The server won't sell this, however often it is asked. */
  isRefused = false;
  private bill: Bill | undefined = undefined;
  private stage: Stage = "ordering";
  readonly #place: (once: string) => Promise<Bill | undefined>;
  readonly #key = new RequestKey();
  #cancelPatience = () => {};

  /** `price` is what the person has agreed to, in yuan. `place` gives the same order for the same key. */
  constructor(
    private readonly price: number,
    place: (once: string) => Promise<Bill | undefined>,
  ) {
    this.#place = place;
    makeAutoObservable<this, "bill">(this, { bill: observableRef });
  }

  get state(): PaymentState {
    const { failure, bill, stage } = this;
    if (failure !== undefined) return "failed";
    const status = bill?.orderId ? orderTracker.statusOf(bill.orderId) : "pending";
    return status === "pending" ? stage : status;
  }

  get hasOrder(): boolean {
    return this.bill?.orderId !== undefined;
  }

  /** In yuan. */
  get amount(): number {
    return this.bill?.amount ?? this.price;
  }

  get hasNewPrice(): boolean {
    return this.amount !== this.price;
  }

  /** What the dialog closes with when it is left by a back button. */
  get result(): "paid" | undefined {
    return this.state === "paid" ? "paid" : undefined;
  }

  onOpen(): void {
    // Time in the payment app doesn't count.
    this.scope.add(appLifecycle.observe(() => this.stage === "waiting" && this.waitForEnd()));
    void this.begin();
  }

  /** Opens the page of the order, also once more. */
  open(): void {
    if (!this.bill?.open()) this.enter("closed");
    else if (this.hasOrder) this.waitForEnd();
    else this.enter("handedOver");
  }

  /**
   * Tries again after a failure or a change of mind. If no order is known, the key stays the same: should the
   * server have made one all the same, it is taken up.
   */
  async retry(): Promise<void> {
    if (this.state !== "failed" && this.state !== "cancelled") return;
    if (this.bill) this.#key.renew();
    this.clear();
    await this.begin();
  }

  private async begin(): Promise<void> {
    try {
      const bill = await this.#place(this.#key.for("order"));
      if (!bill) return this.enter("paid");
      if (bill.orderId) await orderTracker.follow(bill.orderId, bill);
      devLog.trace(`💳 [Recharge] 下单成功 order_id=${bill.orderId}`);
      if (this.scope.ended) return;
      this.take(bill);
    } catch (error) {
      devLog.error("💳 [Recharge] 下单异常", error);
      return this.fail(error);
    }
    if (this.hasNewPrice) this.enter("closed");
    else this.open();
  }

  private take(bill: Bill): void {
    this.bill = bill;
    if (bill.orderId) this.scope.add(orderTracker.watch(bill.orderId));
  }

  private clear(): void {
    this.bill = undefined;
    this.failure = undefined;
    this.stage = "ordering";
  }

  private fail(error: unknown): void {
    this.failure = messageOf(error);
    this.isRefused = error instanceof ApiError && !isPassing(error);
  }

  private enter(stage: Stage): void {
    this.stage = stage;
  }

  private waitForEnd(): void {
    this.stage = "waiting";
    this.#cancelPatience();
    if (appLifecycle.state !== "resumed") return;
    this.#cancelPatience = this.scope.after(PATIENCE_MS, () => this.enter("overdue"));
  }
}
