import { GStorage } from "../../../storage/GStorage";
import { ownedKey } from "../../../storage/owned";
import type { Batch, Order } from "./Order";
import { placeOf } from "./Wish";

/** One person's orders for a script, kept on the phone until they are fulfilled. */
export class OrderBook {
  readonly #key: string;

  constructor(scriptId: string, owner: string | undefined) {
    this.#key = ownedKey(`orders_${scriptId}`, owner);
  }

  read(): readonly Order[] {
    return GStorage.projects.get<Order[]>(this.#key, []);
  }

  find(key: string): Order | undefined {
    return this.read().find((order) => order.key === key);
  }

  /** Takes wishes in. One for which there is an order already, perhaps a paid one, goes on with that. */
  async add(
    wishes: readonly Pick<Order, "wish" | "agreed">[],
    batch?: Batch,
  ): Promise<readonly Order[]> {
    const fresh = wishes.map((each) => ({ ...each, key: crypto.randomUUID(), batch }));
    await this.#change((orders) => {
      const former = new Map(orders.map((order) => [placeOf(order.wish), order]));
      const added = fresh.map((order) => {
        const place = placeOf(order.wish);
        const standing = former.get(place);
        former.delete(place);
        if (!standing || standing.isOver || hasMovedOn(standing, order)) return order;
        return {
          ...standing,
          wish: standing.brief ? standing.wish : order.wish,
          agreed: standing.brief ? standing.agreed : order.agreed,
          batch: batch ?? standing.batch,
          failure: undefined,
        };
      });
      const others = [...former.values()].map((order) =>
        batch && order.batch?.id === batch.id ? { ...order, batch: undefined } : order,
      );
      return [...others, ...added];
    });
    const places = new Set(wishes.map(({ wish }) => placeOf(wish)));
    return this.read().filter(({ wish }) => places.has(placeOf(wish)));
  }

  update(key: string, changes: Partial<Order>): Promise<void> {
    return this.#change((orders) =>
      orders.map((order) => (order.key === key ? { ...order, ...changes } : order)),
    );
  }

  remove(keys: readonly string[]): Promise<void> {
    return this.#change((orders) => orders.filter(({ key }) => !keys.includes(key)));
  }

  /** Gives up what a batch hasn't begun. What is begun may be paid, and goes on by itself. */
  stop(batchId: string): Promise<void> {
    return this.#change((orders) =>
      orders.flatMap((order) => {
        if (order.batch?.id !== batchId) return [order];
        return order.brief || order.failure ? [{ ...order, batch: undefined }] : [];
      }),
    );
  }

  #change(edit: (orders: readonly Order[]) => Order[]): Promise<void> {
    return GStorage.projects.change<Order[]>(this.#key, (orders = []) => {
      const edited = edit(orders);
      return edited.length > 0 ? edited : undefined;
    });
  }
}

/** After a failure its work may have arrived all the same: then the same wish is a new one. */
const hasMovedOn = ({ failure, agreed }: Order, now: Pick<Order, "agreed">) =>
  failure !== undefined && String(agreed) !== String(now.agreed);
