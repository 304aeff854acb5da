import { randomUUID } from "node:crypto";
import type { Order, Orders, PayMethod } from "../economy/Orders";
import type { Account } from "../people/Accounts";
import { Refusal } from "../Refusal";
import type { Market, Ware } from "./Market";

export interface Terms {
  readonly method: PayMethod;
  readonly checkoutId: string | undefined;
}

/** The order of a purchase. It has no `state` if there was nothing to pay. */
export type Sale = Pick<Order, "id" | "yuan"> & Partial<Order>;

export class Shop {
  constructor(
    private readonly market: Market,
    private readonly orders: Orders,
  ) {}

  /** Hands over a free ware at once. For any other, a buyer has at most one open order. */
  buy(buyer: Account, ware: Ware, title: string, { method, checkoutId }: Terms): Sale {
    if (ware.ownerId === buyer.id) throw new Refusal(400, "不能购买自己的作品");
    const open = this.openOrder(buyer, ware);
    // The buyer may have paid without the payment being reported yet.
    if (this.market.hasBought(buyer, ware) || (open && this.orders.inquire(open)))
      throw new Refusal(400, "已拥有", "already_owned");

    if (open?.yuan === ware.price) return this.orders.move(open, method, checkoutId);
    if (open) this.orders.giveUp(open);
    const goods = { kind: "ware", wareId: ware.id, sellerId: ware.ownerId } as const;
    if (ware.price === 0) {
      const orderId = randomUUID();
      this.market.handOver(buyer.id, goods, orderId, 0, title);
      return { id: orderId, yuan: 0 };
    }
    return this.orders.place(buyer.id, { title, yuan: ware.price, goods }, method, checkoutId);
  }

  orderOf(buyer: Account, ware: Ware): string | undefined {
    const open = this.openOrder(buyer, ware);
    return this.market.orderOf(buyer, ware) ?? (open?.yuan === ware.price ? open.id : undefined);
  }

  ordersFor(ware: Ware): string[] {
    return [...this.market.ordersOf(ware), ...this.orders.openFor(ware.id).map(({ id }) => id)];
  }

  /** Delivers the ware to buyers who have paid, and cancels the other open orders. */
  closeOrders(ware: Ware): void {
    for (const order of this.orders.openFor(ware.id))
      if (!this.orders.inquire(order)) this.orders.giveUp(order);
  }

  isSold(ware: Ware): boolean {
    return this.ordersFor(ware).length > 0;
  }

  private openOrder(buyer: Account, ware: Ware): Order | undefined {
    return this.orders.openFor(ware.id).find(({ accountId }) => accountId === buyer.id);
  }
}
