import { makeAutoObservable, observableRef } from "mobx";
import { ApiError, isPassing, messageOf } from "../../api/ApiError";
import type { OrderStatus } from "../../api/orders";
import { RequestKey } from "../../kernel/RequestKey";
import { Scope } from "../../kernel/Scope";
import { appLifecycle } from "../../platform/appLifecycle";
import { devLog } from "../devLog";
import { type Goods, orderTracker } from "./orderTracker";

export interface Bill extends Goods {
  readonly orderId: string | undefined;
  /** The price that the server asks for, in yuan. */
  readonly amount?: number | undefined;
  readonly open: () => boolean;
}

type Stage =
  | "ordering"
  | "waiting"
  /** The payment page waits for a tap to open. */
  | "closed"
  | "overdue"
  /** The payment page was opened, but there is no order whose result could be followed. */
  | "handedOver"
  /** There was nothing left to pay. */
  | "paid";

export type PaymentState = Stage | Exclude<OrderStatus, "pending">;

const OVERDUE_AFTER_MS = 30_000;

export class Payment {
  readonly scope = new Scope();
  /** Why the payment couldn't begin. */
  failure: string | undefined = undefined;
  isRefused = false;
  private bill: Bill | undefined = undefined;
  private stage: Stage = "ordering";
  readonly #placeOrder: (once: string) => Promise<Bill | undefined>;
  readonly #key = new RequestKey();
  #cancelTimeLimit = () => {};

  /**
   * `price` is what the person has agreed to, in yuan. `placeOrder` gives undefined if there is nothing left
   * to pay.
   */
  constructor(
    private readonly price: number,
    placeOrder: (once: string) => Promise<Bill | undefined>,
  ) {
    this.#placeOrder = placeOrder;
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

  /** The result of the dialog when the back button closes it. */
  get result(): "paid" | undefined {
    return this.state === "paid" ? "paid" : undefined;
  }

  onOpen(): void {
    // Restarts the time limit when the person comes back, so that the time in the payment app doesn't count.
    this.scope.add(appLifecycle.observe(() => this.stage === "waiting" && this.waitForEnd()));
    void this.begin();
  }

  open(): void {
    if (!this.bill?.open()) this.enter("closed");
    else if (this.hasOrder) this.waitForEnd();
    else this.enter("handedOver");
  }

  async retry(): Promise<void> {
    if (this.state !== "failed" && this.state !== "cancelled") return;
    if (this.bill) this.#key.renew();
    this.clear();
    await this.begin();
  }

  private async begin(): Promise<void> {
    try {
      const bill = await this.#placeOrder(this.#key.for("order"));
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
    this.enter("ordering");
  }

  private fail(error: unknown): void {
    this.failure = messageOf(error);
    this.isRefused = error instanceof ApiError && !isPassing(error);
  }

  private enter(stage: Stage): void {
    this.#cancelTimeLimit();
    this.stage = stage;
  }

  private waitForEnd(): void {
    this.enter("waiting");
    if (appLifecycle.state !== "resumed") return;
    this.#cancelTimeLimit = this.scope.after(OVERDUE_AFTER_MS, () => this.enter("overdue"));
  }
}
