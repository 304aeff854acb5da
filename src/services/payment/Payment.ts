import { makeAutoObservable } from "mobx";
import { messageOf } from "../../api/ApiError";
import { getNimboH5PayUrl, getNimboWxAppPayParams } from "../../api/orders";
import { RequestKey } from "../../kernel/RequestKey";
import { Scope } from "../../kernel/Scope";
import { appLifecycle } from "../../platform/appLifecycle";
import { UrlOpen } from "../../ui/UrlOpen";
import { WeChatService } from "../weChat/WeChatService";
import { ZelkLogger } from "../ZelkLogger";
import { orderTracker } from "./orderTracker";

export type PayMethod = "alipay" | "wechat";

/** An order, and the way to where it is paid. */
export interface Bill {
  readonly orderId: string;
  /** Answers whether the payment app or page opened. */
  readonly open: () => boolean | Promise<boolean>;
}

/** Orders something; the same key again gives the same order. */
export type PlaceOrder = (once: string) => Promise<Bill>;

/**
 * "closed": the payment page didn't open, or the person turned back before it. "overdue": nobody knows
 * yet how it ended, and the order is followed on without this payment.
 */
export type PaymentState = "ordering" | "waiting" | "closed" | "paid" | "failed" | "overdue";

const PATIENCE_MS = 30_000;

/** One wish to pay, as a dialog shows it. It may end before its order does. */
export class Payment {
  readonly scope = new Scope();
  /** Why no order came about. */
  failure: string | undefined = undefined;
  private bill: Bill | undefined = undefined;
  private stage: "ordering" | "waiting" | "closed" | "overdue" = "ordering";
  readonly #place: PlaceOrder;
  readonly #key = new RequestKey();
  #cancelPatience = () => {};

  constructor(place: PlaceOrder) {
    this.#place = place;
    makeAutoObservable<this, "bill">(this, { bill: false });
  }

  get state(): PaymentState {
    const { failure, bill, stage } = this;
    if (failure !== undefined) return "failed";
    const status = bill ? orderTracker.statusOf(bill.orderId) : "pending";
    return status === "pending" ? stage : status;
  }

  onOpen(): void {
    // Time in the payment app doesn't count.
    this.scope.add(appLifecycle.observe(() => this.isAway() && this.waitForEnd()));
    void this.begin();
  }

  /** Opens the page of the same order once more. */
  async reopen(): Promise<void> {
    const { bill } = this;
    if (!bill) return;
    const hasOpened = await bill.open();
    if (this.scope.ended || bill !== this.bill) return;
    if (hasOpened) this.waitForEnd();
    else this.enter("closed");
  }

  /** After a failure. Where no order came about as far as anybody knows, one that did is taken up. */
  async retry(): Promise<void> {
    if (this.state !== "failed") return;
    if (this.bill) this.#key.renew();
    this.clear();
    await this.begin();
  }

  private async begin(): Promise<void> {
    try {
      const bill = await this.#place(this.#key.for("order"));
      await orderTracker.follow(bill.orderId);
      ZelkLogger.t(`💳 [Recharge] 下单成功 order_id=${bill.orderId}`);
      if (this.scope.ended) return;
      this.take(bill);
    } catch (error) {
      ZelkLogger.e("💳 [Recharge] 下单异常", error);
      return this.fail(messageOf(error));
    }
    await this.reopen();
  }

  private take(bill: Bill): void {
    this.bill = bill;
    this.scope.add(orderTracker.watch(bill.orderId));
  }

  private clear(): void {
    this.bill = undefined;
    this.failure = undefined;
    this.stage = "ordering";
  }

  private fail(text: string): void {
    this.failure = text;
  }

  private enter(stage: "closed" | "overdue"): void {
    this.stage = stage;
  }

  private isAway(): boolean {
    return this.stage === "waiting" || this.stage === "overdue";
  }

  private waitForEnd(): void {
    this.stage = "waiting";
    this.#cancelPatience();
    if (appLifecycle.state !== "resumed") return;
    this.#cancelPatience = this.scope.after(PATIENCE_MS, () => this.enter("overdue"));
  }
}

/** Orders a package of points. */
export function orderPoints(method: PayMethod, ruleId: number): PlaceOrder {
  return async (once) => {
    if (method === "alipay") {
      const { orderId, url } = await getNimboH5PayUrl(ruleId, once);
      return { orderId, open: () => UrlOpen.openUrl(url) };
    }
    const parameters = await getNimboWxAppPayParams(ruleId, once);
    return { orderId: parameters.orderId, open: () => WeChatService.pay(parameters) };
  };
}
