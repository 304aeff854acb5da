import { makeAutoObservable, observable } from "mobx";
import { ApiError, isPassing, messageOf, NetworkError } from "../../../api/ApiError";
import { GenerationRun } from "../../../generation/GenerationRun";
import { bestEffort } from "../../../kernel/bestEffort";
import { KeyedQueue } from "../../../kernel/KeyedQueue";
import { Scope } from "../../../kernel/Scope";
import { networkReturns } from "../../../platform/networkReturns";
import type { ScriptWork } from "../../../scripts/ScriptWork";
import { CustomSnackBar } from "../../../ui/CustomSnackBar";
import { type Batch, type Order, placeOf, putInto, submit, type Wish } from "./Order";
import type { OrderBook } from "./OrderBook";

const FAILURES = {
  shots: "生成场景分镜头失败",
  picture: "生成图片失败",
  clip: "生成视频失败",
  film: "视频拼接失败",
};
const SUCCESSES = {
  shots: "分镜生成成功！",
  picture: "图片生成成功！",
  clip: "视频生成成功！",
  film: "视频拼接成功！",
};

export interface Progress {
  readonly title: string;
  readonly done: number;
  readonly failed: number;
  readonly size: number;
}

/**
 * Has made what somebody orders for a script, and puts it there. Orders belong to the person: they go on
 * while no page shows them, and after a reload as soon as the script's production is opened again.
 */
export class Production {
  readonly scope = new Scope();
  readonly work: ScriptWork;
  readonly #book: OrderBook;
  readonly #lanes = new KeyedQueue();
  /** Keys of the orders that wait in a lane or are being fulfilled. */
  private readonly taken = observable.set<string>();
  private readonly started = new Set<string>();
  private viewers = 0;

  /** See `openProduction`. */
  constructor(work: ScriptWork, book: OrderBook) {
    this.work = work;
    this.#book = book;
    this.scope.add(() => work.end());
    makeAutoObservable<this, "taken" | "started">(this, {
      scope: false,
      work: false,
      taken: false,
      started: false,
    });
  }

  get orders(): ReadonlyMap<string, Order> {
    return new Map(this.#book.read().map((order) => [placeOf(order.wish), order]));
  }

  isMaking(place: string): boolean {
    const order = this.orders.get(place);
    return order !== undefined && order.failure === undefined;
  }

  failureAt(place: string): string | undefined {
    return this.orders.get(place)?.failure;
  }

  /** How far a batch is; nothing when it has ended. */
  progressOf(batchId: string): Progress | undefined {
    const orders = [...this.orders.values()].filter(({ batch }) => batch?.id === batchId);
    const open = orders.filter(({ failure }) => failure === undefined).length;
    if (open === 0) return undefined;
    const { size, title } = orders[0]!.batch!;
    const failed = orders.length - open;
    return { title, size, failed, done: size - open - failed };
  }

  /** Has each wish fulfilled once, however often it is asked for meanwhile. */
  async order(wishes: readonly Wish[], batch?: Batch): Promise<void> {
    for (const order of await this.#book.add(wishes, batch)) this.take(order);
  }

  /** Gives up what a batch hasn't begun yet. What is begun is paid, and comes. */
  async stop(batchId: string): Promise<void> {
    const waiting = this.#book
      .read()
      .filter(({ key, batch }) => batch?.id === batchId && !this.started.has(key));
    await this.#book.remove(waiting.map(({ key }) => key));
  }

  enter(): void {
    this.viewers++;
  }

  leave(): void {
    this.viewers--;
    this.endIfIdle();
  }

  /** Goes on with what an earlier visit has left. */
  resume(): void {
    for (const order of this.#book.read()) {
      if (order.isOver) continue;
      if (order.failure) bestEffort(this.#book.update(order.key, { failure: undefined }));
      this.take(order);
    }
  }

  private take({ key, batch }: Order): void {
    if (this.taken.has(key)) return;
    this.taken.add(key);
    void this.#lanes.run(batch?.id ?? key, async () => {
      const order = this.#book.find(key);
      if (order && !this.scope.ended) await this.fulfil(order);
      this.release(key);
    });
  }

  private release(key: string): void {
    this.taken.delete(key);
    this.started.delete(key);
    this.endIfIdle();
  }

  private endIfIdle(): void {
    if (this.viewers === 0 && this.taken.size === 0) this.scope.end();
  }

  private async fulfil(order: Order): Promise<void> {
    this.started.add(order.key);
    try {
      const made = await this.make(order);
      this.work.change((script) => putInto(script, order.wish, made));
      await this.#book.remove([order.key]);
      this.tellSuccess(order);
      // The server has put it there too: the two are to agree before the next is sent.
      await this.work.refresh().catch(() => {});
    } catch (error) {
      if (this.scope.ended) return;
      const failure = messageOf(error);
      const isOver = !isPassing(error) && !(error instanceof Overdue);
      await this.#book.update(order.key, { failure, isOver });
      this.tellFailure(order, failure);
    }
  }

  private async make({ key, wish, taskNumber }: Order) {
    const made = taskNumber ? { urls: [], taskId: taskNumber } : await this.send(wish, key);
    if (!made.taskId || made.urls.length > 0) return made;
    if (!taskNumber) await this.#book.update(key, { taskNumber: made.taskId });

    const run = new GenerationRun(wish.kind === "clip" ? "video" : "image", made.taskId);
    await run.follow(this.scope.signal);
    this.scope.signal.throwIfAborted();
    if (run.state === "done") return { urls: run.results.map(({ url }) => url) };
    throw run.isRefunded || run.isUnknown ? new ApiError(run.failure) : new Overdue(run.failure);
  }

  /** Without a network it waits. An answer that was lost comes again for the same key. */
  private async send(wish: Wish, key: string) {
    const { signal } = this.scope;
    while (true) {
      try {
        // What is to be made has to be known to the server.
        await this.work.save();
        signal.throwIfAborted();
        return await submit(wish, key);
      } catch (error) {
        if (signal.aborted || !(error instanceof NetworkError)) throw error;
        await networkReturns(signal);
      }
    }
  }

  private tellSuccess({ wish, batch }: Order): void {
    if (batch) this.tellEndOf(batch);
    else this.tell(SUCCESSES[wish.kind]);
  }

  private tellFailure({ wish, batch }: Order, failure: string): void {
    this.tell(`${FAILURES[wish.kind]}：${failure}`);
    if (batch) this.tellEndOf(batch);
  }

  private tellEndOf({ id, size, success, partly }: Batch): void {
    if (this.progressOf(id)) return;
    const failed = this.#book.read().filter(({ batch }) => batch?.id === id).length;
    this.tell(failed === 0 ? success : `${partly}：成功 ${size - failed}/${size}`);
  }

  /** Whoever is elsewhere by now isn't disturbed. */
  private tell(text: string): void {
    if (this.viewers > 0) CustomSnackBar.showCenterToast(text);
  }
}

/** The task takes long, and may still bring something. */
class Overdue extends ApiError {}
