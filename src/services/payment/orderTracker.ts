import { makeAutoObservable } from "mobx";
import { session } from "../../api/Session";
import { getOrderStatus, type OrderStatus } from "../../api/orders";
import { bestEffort } from "../../kernel/bestEffort";
import { isFresh, now } from "../../kernel/clock";
import type { RecordReader } from "../../kernel/RecordReader";
import type { Scope } from "../../kernel/Scope";
import { appLifecycle } from "../../platform/appLifecycle";
import { isSameWare, type Ware } from "../../saved/CartController";
import { OwnedList } from "../../saved/OwnedList";
import { CustomSnackBar } from "../../ui/CustomSnackBar";
import { followPerson } from "../followPerson";
import { ownMembership } from "../ownMembership";
import { noteBought } from "../market/noteBought";
import { ownBalance } from "../ownBalance";
import { activateMembership, type MemberTerm, readTerm } from "../paidMemberships";
import { devLog } from "../devLog";

/** What an order brings that this device takes note of. */
export interface Goods {
  /** From a market. */
  readonly ware?: Ware | undefined;
  readonly term?: MemberTerm | undefined;
}

interface OpenOrder extends Goods {
  readonly id: string;
  /** In milliseconds since 1970. */
  readonly placedAt: number;
}

const PAUSE_MS = 3000;
/**
 * How often the server is asked in a row. After that, the next return to the app begins anew, since most
 * people pay in another app.
 */
const MOST_LOOKS = 10;
/** An older order is hardly paid any more. If it is, the balance still tells. */
const LONGEST_OPEN_MS = 24 * 60 * 60_000;

/** Of each person, on this device. */
export const openOrders = new OwnedList<OpenOrder>("open_orders", readOrder);

/**
 * Follows the person's orders until the server knows how each has ended: past a closed dialog, a stay in
 * the payment app, a reload and a change of account. What was bought then shows everywhere.
 */
class OrderTracker {
  private readonly ends = new Map<string, OrderStatus>();
  /** For each order whose end is shown, by whoever shows it. */
  readonly #watches = new Set<{ readonly id: string }>();
  #looksLeft = 0;
  #nextLook: ReturnType<typeof setTimeout> | undefined;

  constructor() {
    makeAutoObservable(this);
  }

  start(scope: Scope): void {
    const look = () => this.lookEagerly(0);
    followPerson(scope, { changed: look, returned: look });
    scope.add(() => clearTimeout(this.#nextLook));
  }

  /** Resolves once nothing can be lost any more: the payment may begin. */
  async follow(id: string, { ware, term }: Goods = {}): Promise<void> {
    await openOrders.change((orders) => {
      const known = orders.find((order) => order.id === id);
      const order = { id, placedAt: now(), ware: ware ?? known?.ware, term };
      return [...orders.filter((other) => other !== known), order];
    });
    this.lookEagerly(PAUSE_MS);
  }

  /** As far as this device has heard. */
  statusOf(id: string): OrderStatus {
    return this.ends.get(id) ?? "pending";
  }

  /** Grows with each order whose end is known: what can be bought may be something else then. */
  get settledCount(): number {
    return this.ends.size;
  }

  /** Whether there is an order for it that isn't paid yet. */
  isOrdered(ware: Ware): boolean {
    return openOrders.read().some((order) => order.ware && isSameWare(order.ware, ware));
  }

  /** Whoever watches an order tells the person of its end. Gives a function that ends the watching. */
  watch(id: string): () => void {
    const watch = { id };
    this.#watches.add(watch);
    return () => void this.#watches.delete(watch);
  }

  /** Asks the server now. Without an answer the order stays open, and nobody knows how it stands. */
  async check(id: string): Promise<OrderStatus | undefined> {
    const buyer = session.currentUser?.id;
    const status = await getOrderStatus(id).catch(() => undefined);
    const hasEnded = status !== undefined && status !== "pending";
    // Of another person by now, the order waits for its buyer's return.
    if (hasEnded && session.currentUser?.id === buyer) await this.settle(id, status);
    return this.ends.get(id) ?? status;
  }

  /** Asks about all open orders at once. */
  async checkAll(): Promise<void> {
    await Promise.all(openOrders.read().map(({ id }) => this.check(id)));
  }

  private lookEagerly(pause: number): void {
    this.#looksLeft = MOST_LOOKS;
    this.lookAfter(pause);
  }

  private lookAfter(pause: number): void {
    clearTimeout(this.#nextLook);
    this.#nextLook = setTimeout(() => void this.look(), pause);
  }

  private async look(): Promise<void> {
    // In the background nobody would see the answer. Whoever returns gets it at once.
    if (appLifecycle.state !== "resumed") return;
    const orders = openOrders.read();
    const old = orders.filter(({ placedAt }) => !isFresh(placedAt, LONGEST_OPEN_MS));
    // Another tab may have closed an order that is shown here.
    const ids = new Set([...orders, ...this.#watches].map(({ id }) => id));
    const pending = [...ids].filter((id) => this.statusOf(id) === "pending");
    const looks = pending.map(async (id) => [id, await this.check(id)] as const);
    const statuses = new Map(await Promise.all(looks));
    // Without an answer nobody knows whether it is paid.
    for (const { id } of old) if (statuses.get(id)) bestEffort(close(id));
    if (pending.some((id) => this.statusOf(id) === "pending") && --this.#looksLeft > 0)
      this.lookAfter(PAUSE_MS);
  }

  private async settle(id: string, status: OrderStatus): Promise<void> {
    if (this.ends.has(id)) return;
    this.remember(id, status);
    devLog.trace(`💳 [Order] order_id=${id} ${status}`);
    if (status === "paid") {
      void ownBalance.refresh();
      void ownMembership.refresh();
      const { ware, term } = openOrders.read().find((order) => order.id === id) ?? {};
      // Before the order is closed: whatever interrupts this, the next start does it again.
      if (ware) await noteBought(ware).catch(() => {});
      if (term) await activateMembership(id, term).catch(() => {});
    }
    // Every open tab comes here. Only the one that closes the order tells the person.
    const isFirst = await close(id).catch(() => true);
    const isWatched = [...this.#watches].some((watch) => watch.id === id);
    if (isFirst && status === "paid" && !isWatched) CustomSnackBar.showCenterToast("支付成功");
  }

  private remember(id: string, status: OrderStatus): void {
    this.ends.set(id, status);
  }
}

/** Tells whether the order was still open. */
async function close(id: string): Promise<boolean> {
  let wasOpen = false;
  await openOrders.change((orders) => {
    wasOpen = orders.some((order) => order.id === id);
    return orders.filter((order) => order.id !== id);
  });
  return wasOpen;
}

function readOrder(record: RecordReader): OpenOrder {
  const ware = record.inner("ware");
  const type = ware.text("type");
  return {
    id: record.text("id"),
    placedAt: record.integer("placedAt"),
    ware: type === "script" || type === "face" ? { id: ware.text("id"), type } : undefined,
    term: readTerm(record.inner("term")),
  };
}

export const orderTracker = new OrderTracker();
