import { randomUUID } from "node:crypto";
import { FIRST_PACKAGE, type Offer } from "./moneyPrices";
import { Refusal } from "../Refusal";
import type { Collection, Store } from "../store";
import type { Market } from "../market/Market";
import type { Wallet } from "./Wallet";

export type PayMethod = "alipay" | "wechat" | "paypal" | "unionpay" | "apple_pay";

export interface Order extends Offer {
  /** A random id, since anybody who knows it can pay the order. */
  readonly id: string;
  readonly accountId: string;
  readonly method: PayMethod;
  /** Orders with the same `checkoutId` are paid together. */
  readonly checkoutId?: string;
  /** "confirmed": the buyer has paid, but the payment provider hasn't reported it yet. */
  readonly state: "pending" | "confirmed" | "paid" | "cancelled";
  readonly createdAt: number;
  /** When the payment provider reports the payment. */
  readonly paidAt?: number;
}

export class Orders {
  private readonly orders: Collection<Order>;

  constructor(
    private readonly store: Store,
    private readonly clock: () => number,
    private readonly wallet: Wallet,
    private readonly market: Market,
  ) {
    this.orders = store.collection("orders");
  }

  place(
    accountId: string,
    offer: Offer | undefined,
    method: PayMethod,
    checkoutId?: string,
  ): Order {
    if (!offer) throw new Refusal(404, "商品不存在");
    if (isFirstPackage(offer) && this.hasHadFirstPackage(accountId))
      throw new Refusal(400, "首次充值仅限一次");
    const createdAt = this.clock();
    const id = randomUUID();
    const order: Order = {
      ...offer,
      id,
      accountId,
      method,
      ...(checkoutId && { checkoutId }),
      state: "pending",
      createdAt,
    };
    this.orders.put(order);
    return order;
  }

  withId(id: string): Order {
    const order = this.orders.get(id);
    if (!order) throw new Refusal(404, "订单不存在");
    return order;
  }

  togetherWith(order: Order): Order[] {
    const { checkoutId, accountId, state } = order;
    if (!checkoutId) return [order];
    const isOpen = state === "pending";
    return this.orders
      .where("accountId", accountId)
      .filter((each) => each.checkoutId === checkoutId && (each.state === "pending") === isOpen);
  }

  openFor(wareId: string): Order[] {
    const all = { page: 1, size: Number.MAX_SAFE_INTEGER };
    return (["pending", "confirmed"] as const).flatMap(
      (state) => this.orders.page({ state, "$.goods.wareId": wareId }, all).items,
    );
  }

  move(order: Order, method: PayMethod, checkoutId: string | undefined): Order {
    const moved: Order = { ...order, method, ...(checkoutId && { checkoutId }) };
    this.orders.put(moved);
    return moved;
  }

  /** `tellAfterMs` imitates a provider that reports the payment late. */
  pay(id: string, tellAfterMs = 0): void {
    const first = this.withId(id);
    if (first.state !== "pending") return;
    this.store.transaction(() => {
      for (const order of this.togetherWith(first)) {
        this.orders.put({ ...order, state: "confirmed", paidAt: this.clock() + tellAfterMs });
        if (isFirstPackage(order)) this.cancelOtherFirstPackages(order.accountId);
      }
    });
    this.settle();
  }

  /** Imitates asking the payment provider, which then reports a late payment at once. */
  inquire(order: Order): boolean {
    if (order.state !== "confirmed") return false;
    this.orders.put({ ...order, paidAt: this.clock() });
    this.settle();
    return true;
  }

  settle(): void {
    for (const order of this.orders.where("state", "confirmed")) {
      if (order.paidAt! > this.clock()) continue;
      this.store.transaction(() => {
        this.orders.put({ ...order, state: "paid" });
        this.deliver(order);
      });
    }
  }

  cancel(id: string): void {
    const first = this.withId(id);
    if (first.state !== "pending") return;
    for (const order of this.togetherWith(first)) this.giveUp(order);
  }

  /** Cancels only this order, and not the others of its checkout. */
  giveUp(order: Order): void {
    this.orders.put({ ...order, state: "cancelled" });
  }

  hasHadFirstPackage(accountId: string): boolean {
    return this.firstPackagesOf(accountId).some(
      ({ state }) => state === "confirmed" || state === "paid",
    );
  }

  membershipsOf(accountId: string) {
    return this.orders
      .where("accountId", accountId)
      .flatMap(({ state, goods, paidAt = 0 }) =>
        state === "paid" && goods.kind === "membership" ? [{ ...goods, paidAt }] : [],
      )
      .toSorted((one, other) => one.paidAt - other.paidAt);
  }

  /** Memberships need no delivery, as they are worked out from their orders. */
  private deliver({ id, accountId, goods, yuan, title }: Order): void {
    if (goods.kind === "points") this.wallet.recharge(accountId, goods.points, "充值积分");
    else if (goods.kind === "ware") this.market.handOver(accountId, goods, id, yuan, title);
  }

  /** The first package can be bought once, but may have several unpaid orders. */
  private cancelOtherFirstPackages(accountId: string): void {
    for (const { id } of this.firstPackagesOf(accountId)) this.cancel(id);
  }

  private firstPackagesOf(accountId: string): Order[] {
    return this.orders.where("accountId", accountId).filter(isFirstPackage);
  }
}

function isFirstPackage({ goods }: Offer): boolean {
  return goods.kind === "points" && goods.packageId === FIRST_PACKAGE;
}
