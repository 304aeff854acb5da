import { randomUUID } from "node:crypto";
import type { Memberships } from "./Memberships";
import { FIRST_PACKAGE, type Goods, type Offer } from "./offers";
import { Refusal } from "../Refusal";
import type { Collection, Store } from "../store";
import type { Wallet } from "./Wallet";

export type PayMethod = "alipay" | "wechat" | "paypal";

export interface Order extends Offer {
  /** Whoever knows it may pay the order, so it can't be guessed. */
  readonly id: string;
  readonly accountId: string;
  /** Where the person wants to pay; missing in orders of earlier versions. */
  readonly method?: PayMethod;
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
    private readonly memberships: Memberships,
  ) {
    this.orders = store.collection("orders");
  }

  place(accountId: string, offer: Offer | undefined, method: PayMethod): Order {
    if (!offer) throw new Refusal(404, "商品不存在");
    if (isFirstPackage(offer) && this.hasHadFirstPackage(accountId))
      throw new Refusal(400, "首次充值仅限一次");
    const createdAt = this.clock();
    const id = randomUUID();
    const order: Order = { ...offer, id, accountId, method, state: "pending", createdAt };
    this.orders.put(order);
    return order;
  }

  withId(id: string): Order {
    const order = this.orders.get(id);
    if (!order) throw new Refusal(404, "订单不存在");
    return order;
  }

  /** Payment providers may take a while to tell that they have the money. */
  pay(id: string, tellAfterMs = 0): void {
    const order = this.withId(id);
    if (order.state !== "pending") return;
    this.store.transaction(() => {
      this.orders.put({ ...order, state: "confirmed", paidAt: this.clock() + tellAfterMs });
      if (isFirstPackage(order)) this.cancelOtherFirstPackages(order.accountId);
    });
    this.settle();
  }

  /** Delivers what was paid, as far as word of it has arrived. */
  settle(): void {
    for (const order of this.orders.where("state", "confirmed")) {
      if (order.paidAt! > this.clock()) continue;
      this.store.transaction(() => {
        this.orders.put({ ...order, state: "paid" });
        this.deliver(order.accountId, order.goods);
      });
    }
  }

  cancel(id: string): void {
    const order = this.withId(id);
    if (order.state === "pending") this.orders.put({ ...order, state: "cancelled" });
  }

  hasHadFirstPackage(accountId: string): boolean {
    return this.firstPackagesOf(accountId).some(
      ({ state }) => state === "confirmed" || state === "paid",
    );
  }

  private deliver(accountId: string, goods: Goods): void {
    if (goods.kind === "points") this.wallet.recharge(accountId, goods.points, "充值积分");
    else this.memberships.extend(accountId, goods.tier, goods.months);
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
