import { randomUUID } from "node:crypto";
import type { Order, Orders, PayMethod } from "../economy/Orders";
import type { Account } from "../people/Accounts";
import { Refusal } from "../Refusal";
import type { Market, Ware } from "./Market";

/** How somebody wants to pay, and with what else. */
export interface Terms {
  readonly method: PayMethod;
  readonly checkoutId: string | undefined;
}

/** An order without a state is settled: there was nothing to pay. */
export type Sale = Pick<Order, "id" | "yuan"> & Partial<Order>;

/** Where people buy the faces and scripts of others. */
export class Shop {
  constructor(
    private readonly market: Market,
    private readonly orders: Orders,
  ) {}

  /** What is free is theirs at once. For the rest there is one order, however often they ask. */
  buy(buyer: Account, ware: Ware, title: string, { method, checkoutId }: Terms): Sale {
    if (ware.ownerId === buyer.id) throw new Refusal(400, "不能购买自己的作品");
    const open = this.openOrder(buyer, ware);
    // Whoever has paid, and only lacks the word of it, must not be asked for money again.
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

  /** By which the person has the ware, or would get it if they bought it now. */
  orderOf(buyer: Account, ware: Ware): string | undefined {
    const open = this.openOrder(buyer, ware);
    return this.market.orderOf(buyer, ware) ?? (open?.yuan === ware.price ? open.id : undefined);
  }

  /** By which somebody has the ware, or may still pay for it. */
  ordersFor(ware: Ware): string[] {
    return [...this.market.ordersOf(ware), ...this.orders.openFor(ware.id).map(({ id }) => id)];
  }

  /** For a ware that is no longer what was ordered: whoever has paid gets it, other orders are given up. */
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
