import { randomUUID } from "node:crypto";
import { FIRST_PACKAGE, type Offer } from "./moneyPrices";
import { Refusal } from "../Refusal";
import type { Collection, Store } from "../store";
import type { Market } from "../market/Market";
import type { Wallet } from "./Wallet";

export type PayMethod = "alipay" | "wechat" | "paypal" | "unionpay" | "apple_pay";

export interface Order extends Offer {
  /** Whoever knows it may pay the order, so it can't be guessed. */
  readonly id: string;
  readonly accountId: string;
  /** Where the person wants to pay. */
  readonly method: PayMethod;
  /** What is ordered in one go is also paid in one. */
  readonly checkoutId?: string;
  /** "confirmed": the person has paid, and word of it is still on its way. */
  readonly state: "pending" | "confirmed" | "paid" | "cancelled";
  readonly createdAt: number;
  /** When word of the payment arrives. */
  readonly paidAt?: number;
}

/** What people buy for money. The goods arrive with the payment, once. */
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

  /** An order and those that share its way: what is still to be paid with it, or was paid or given up. */
  togetherWith(order: Order): Order[] {
    const { checkoutId, accountId, state } = order;
    if (!checkoutId) return [order];
    const isOpen = state === "pending";
    return this.orders
      .where("accountId", accountId)
      .filter((each) => each.checkoutId === checkoutId && (each.state === "pending") === isOpen);
  }

  /** The orders for something from the market that haven't ended yet. */
  openFor(wareId: string): Order[] {
    const open = [
      ...this.orders.where("state", "pending"),
      ...this.orders.where("state", "confirmed"),
    ];
    return open.filter(({ goods }) => goods.kind === "ware" && goods.wareId === wareId);
  }

  /** Has an order paid in another way, or together with others. */
  move(order: Order, method: PayMethod, checkoutId: string | undefined): Order {
    const moved: Order = { ...order, method, ...(checkoutId && { checkoutId }) };
    this.orders.put(moved);
    return moved;
  }

  /** Payment providers may take a while to tell that they have the money. */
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

  /** Asks the payment provider, who tells at once of money that it has. Answers whether it had. */
  inquire(order: Order): boolean {
    if (order.state !== "confirmed") return false;
    this.orders.put({ ...order, paidAt: this.clock() });
    this.settle();
    return true;
  }

  /** Delivers what was paid, as far as word of it has arrived. */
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

  /** Leaves those that would have been paid with it as they are. */
  giveUp(order: Order): void {
    this.orders.put({ ...order, state: "cancelled" });
  }

  hasHadFirstPackage(accountId: string): boolean {
    return this.firstPackagesOf(accountId).some(
      ({ state }) => state === "confirmed" || state === "paid",
    );
  }

  /** In the order in which they were paid. */
  membershipsOf(accountId: string) {
    return this.orders
      .where("accountId", accountId)
      .flatMap(({ state, goods, paidAt = 0 }) =>
        state === "paid" && goods.kind === "membership" ? [{ ...goods, paidAt }] : [],
      )
      .toSorted((one, other) => one.paidAt - other.paidAt);
  }

  /** Memberships follow from their orders. */
  private deliver({ id, accountId, goods, yuan, title }: Order): void {
    if (goods.kind === "points") this.wallet.recharge(accountId, goods.points, "充值积分");
    else if (goods.kind === "ware") this.market.handOver(accountId, goods, id, yuan, title);
  }

  /** Several can be ordered before the first is paid. */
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
