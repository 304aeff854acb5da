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

export interface Goods {
  readonly ware?: Ware | undefined;
  readonly term?: MemberTerm | undefined;
}

interface OpenOrder extends Goods {
  readonly id: string;
  /** When `follow` was last called for the order, in milliseconds since 1970. */
  readonly placedAt: number;
}

const PAUSE_MS = 3000;
const MOST_POLLS = 10;
const LONGEST_OPEN_MS = 24 * 60 * 60_000;

export const openOrders = new OwnedList<OpenOrder>("open_orders", readOrder);

class OrderTracker {
  private readonly ends = new Map<string, OrderStatus>();
  readonly #watches = new Set<{ readonly id: string }>();
  #pollsLeft = 0;
  #nextPoll: ReturnType<typeof setTimeout> | undefined;

  constructor() {
    makeAutoObservable(this);
  }

  start(scope: Scope): void {
    const poll = () => this.startPolling(0);
    followPerson(scope, { changed: poll, returned: poll });
    scope.add(() => clearTimeout(this.#nextPoll));
  }

  /** Wait for this call before the payment begins, or the app could lose track of the order. */
  async follow(id: string, { ware, term }: Goods = {}): Promise<void> {
    await openOrders.change((orders) => {
      const known = orders.find((order) => order.id === id);
      const order = { id, placedAt: now(), ware: ware ?? known?.ware, term };
      return [...orders.filter((other) => other !== known), order];
    });
    this.startPolling(PAUSE_MS);
  }

  /** Returns "pending" until this tab has learned how the order ended. */
  statusOf(id: string): OrderStatus {
    return this.ends.get(id) ?? "pending";
  }

  /** When this count grows, the recharge page reloads its packages: one of them can be bought only once. */
  get settledCount(): number {
    return this.ends.size;
  }

  isOrdered(ware: Ware): boolean {
    return openOrders.read().some((order) => order.ware && isSameWare(order.ware, ware));
  }

  /** To be called by a view that shows the order's result itself, so that no message appears. */
  watch(id: string): () => void {
    const watch = { id };
    this.#watches.add(watch);
    return () => void this.#watches.delete(watch);
  }

  async check(id: string): Promise<OrderStatus | undefined> {
    const buyer = session.currentUser?.id;
    const status = await getOrderStatus(id).catch(() => undefined);
    const hasEnded = status !== undefined && status !== "pending";
    // If another person has signed in meanwhile, the order stays open until its buyer is back.
    if (hasEnded && session.currentUser?.id === buyer) await this.settle(id, status);
    return this.ends.get(id) ?? status;
  }

  async checkAll(): Promise<void> {
    await Promise.all(openOrders.read().map(({ id }) => this.check(id)));
  }

  private startPolling(pause: number): void {
    this.#pollsLeft = MOST_POLLS;
    this.pollAfter(pause);
  }

  private pollAfter(pause: number): void {
    clearTimeout(this.#nextPoll);
    this.#nextPoll = setTimeout(() => void this.poll(), pause);
  }

  private async poll(): Promise<void> {
    // Stops in the background, where nobody sees the result. Coming back to the app starts the polling again.
    if (appLifecycle.state !== "resumed") return;
    const orders = openOrders.read();
    const old = orders.filter(({ placedAt }) => !isFresh(placedAt, LONGEST_OPEN_MS));
    const ids = new Set([...orders, ...this.#watches].map(({ id }) => id));
    const pending = [...ids].filter((id) => this.statusOf(id) === "pending");
    const checks = pending.map(async (id) => [id, await this.check(id)] as const);
    const statuses = new Map(await Promise.all(checks));
    // Keeps an old order if its status is unknown, since it may be paid.
    for (const { id } of old) if (statuses.get(id)) bestEffort(close(id));
    if (pending.some((id) => this.statusOf(id) === "pending") && --this.#pollsLeft > 0)
      this.pollAfter(PAUSE_MS);
  }

  private async settle(id: string, status: OrderStatus): Promise<void> {
    if (this.ends.has(id)) return;
    this.remember(id, status);
    devLog.trace(`💳 [Order] order_id=${id} ${status}`);
    if (status === "paid") {
      void ownBalance.refresh();
      void ownMembership.refresh();
      const { ware, term } = openOrders.read().find((order) => order.id === id) ?? {};
      // Records the goods first: if the app ends in between, the next start repeats this.
      if (ware) await noteBought(ware).catch(() => {});
      if (term) await activateMembership(id, term).catch(() => {});
    }
    // Several open tabs may get here.
    const isFirst = await close(id).catch(() => true);
    const isWatched = [...this.#watches].some((watch) => watch.id === id);
    if (isFirst && status === "paid" && !isWatched) CustomSnackBar.showCenterToast("支付成功");
  }

  private remember(id: string, status: OrderStatus): void {
    this.ends.set(id, status);
  }
}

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
