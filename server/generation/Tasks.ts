/*
 * Takes orders for generated pictures and videos, charges points for them, has the workshop carry
 * them out, and stores the results or pays the points back. A task is stored as running in
 * `begin`, worked on in `make`, and ended by `conclude` or `abandon`, which both look at the
 * stored state again, so that it ends once. What this process is working on is kept in memory, so
 * after a restart `settle` finds running tasks that nobody works on, and carries them out again or
 * gives them up. Tasks and errands share one queue and one limit per account.
 */
import { randomUUID } from "node:crypto";
import { setTimeout as pause } from "node:timers/promises";
import PQueue from "p-queue";
import type { Asset, Assets, Result, Work } from "./Assets";
import { chinaMonth } from "../economy/chinaTime";
import { ALLOWANCES, type Memberships } from "../economy/Memberships";
import type { Wallet } from "../economy/Wallet";
import type { Notices } from "../messages/Notices";
import type { Pushes } from "../messages/Pushes";
import type { Footage } from "./Footage";
import { inBackground } from "../inBackground";
import { Refusal } from "../Refusal";
import type { Collection, Store } from "../store";
import type { Workshop } from "./Workshop";

export interface Task {
  readonly id: string;
  readonly accountId: string;
  readonly work: Work;
  readonly points: number;
  /** Whether the task counts against the month's free allowance. */
  readonly isCovered?: boolean;
  /**
   * Set when the task is ordered, not when its turn comes, so waiting in the queue counts towards
   * `LONGEST_MS`.
   */
  readonly startedAt: number;
  readonly state: "running" | "done" | "failed";
  /** Whether the request brought photos. They aren't stored, so the task can't be restarted. */
  readonly hasPhotos?: boolean;
  /** Whether the request waits for the result. */
  readonly isAwaited?: boolean;
}

export const OUTCOMES = ["done", "failed", "empty", "endless", "unaffordable"] as const;

/** How a task is to end, which tests can set by `POST /dev/generation`. */
export interface Trial {
  readonly outcome: (typeof OUTCOMES)[number];
  readonly delayMs: number;
}

/** A task that takes longer than this is given up and paid back. */
const LONGEST_MS = 10 * 60_000;
const USUAL_MS = { image: 10_000, video: 25_000 };
/** How many tasks one account may have running, and how many the server works on at once. */
const MOST_AT_ONCE = 8;
const TURNS = 4;
const NAMES = { image: "图片", video: "视频" };
const MORE_THAN_ANYBODY_HAS = 1e9;
const AS_USUAL: Trial = { outcome: "done", delayMs: 0 };

export const FAILURE_TEXT = "生成失败，请换个描述再试";

export class Tasks {
  private readonly tasks: Collection<Task>;
  /**
   * Used up in order, one for each task that passes the checks in `begin`, whatever account it
   * belongs to.
   */
  private readonly trials: Trial[] = [];
  private readonly turns = new PQueue({ concurrency: TURNS });
  /**
   * Ids of the tasks this process is working on. A running task that is missing here is taken for
   * one left over from before a restart.
   */
  private readonly underWay = new Set<string>();
  /** Failed tasks whose failure couldn't be stored yet, for example because the disk is full. */
  private readonly broken = new Set<string>();
  /**
   * Objects rather than account ids, so that two errands of one account count as two.
   */
  private readonly errands = new Set<{ readonly accountId: string }>();
  private readonly paying = new Set<string>();
  /**
   * Once set, `conclude` and `abandon` do nothing, so tasks cut short stay stored as running and
   * can be taken up after a restart.
   */
  private isClosed = false;

  constructor(
    private readonly store: Store,
    private readonly clock: () => number,
    private readonly backend: {
      readonly wallet: Wallet;
      readonly memberships: Memberships;
      readonly assets: Assets;
      readonly footage: Footage;
      readonly workshop: Workshop;
      readonly notices: Notices;
      readonly pushes: Pushes;
    },
  ) {
    this.tasks = store.collection("tasks");
  }

  try(...trials: readonly Trial[]): void {
    this.trials.push(...trials);
  }

  /** Makes this person pay points, as if every month's free allowance were used up. */
  endAllowance(accountId: string): void {
    this.paying.add(accountId);
  }

  priceFor(accountId: string, type: Work["type"], points: number): number {
    if (this.paying.has(accountId)) return points;
    const tier = this.backend.memberships.of(accountId)[0]?.tier ?? "free";
    const allowance = ALLOWANCES[tier][type];
    if (allowance === Infinity) return 0;
    // An allowance of ten, for example, is used up if the tenth newest covered task is of this month.
    const [last] = this.tasks.page(
      { accountId, isCovered: true, "$.work.type": type },
      { page: allowance, size: 1 },
      { by: "startedAt" },
    ).items;
    // With fewer covered tasks than the allowance there is no such task, and the order is free. It
    // is also free if that task is of an earlier month.
    const isUsedUp = last && chinaMonth(last.startedAt) === chinaMonth(this.clock());
    return isUsedUp ? points : 0;
  }

  /**
   * Refusals from `begin` reach the caller at once. The work goes on in the background, so the
   * returned task is still running and its outcome has to be looked up later.
   */
  submit(accountId: string, work: Work, points = 0, photos: readonly Buffer[] = []): Task {
    const { task, trial } = this.begin(accountId, work, points, photos);
    inBackground(() => this.carryOut(task, trial, photos));
    return task;
  }

  /**
   * For a caller that waits. The work is over when this resolves, but its results are stored only
   * when the returned function is called, and until then the task counts as running. As the cost
   * is 0, it is neither charged nor covered.
   */
  async prepare(
    accountId: string,
    work: Work,
    photos: readonly Buffer[] = [],
  ): Promise<() => Asset[]> {
    const { task, trial } = this.begin(accountId, work, 0, photos, true);
    const results = await this.make(task, trial, photos);
    return () => {
      this.conclude(task, results);
      const assets = this.resultsOf(task);
      // `conclude` doesn't throw when the work has failed or gave nothing, so missing assets are
      // the sign of it here.
      if (assets.length === 0) throw new Refusal(422, FAILURE_TEXT);
      return assets;
    };
  }

  /** Runs work that isn't stored as a task, such as drawing a cover. */
  async run<T>(accountId: string, work: () => Promise<T>): Promise<T> {
    this.refuseMore(accountId);
    const errand = { accountId };
    this.errands.add(errand);
    try {
      return await this.takeTurn(errand, work);
    } finally {
      this.errands.delete(errand);
    }
  }

  /**
   * An unknown id and a task of another account get the same 404, so the reply doesn't tell
   * whether an id exists.
   */
  find(accountId: string, id: string): Task {
    this.settle();
    const task = this.tasks.get(id);
    if (task?.accountId !== accountId) throw new Refusal(404, "任务不存在");
    return task;
  }

  resultsOf(task: Task): Asset[] {
    return this.backend.assets.madeBy(task.id);
  }

  /**
   * An estimate from the time passed: after 5 s, a picture shows 50 and a video 20. It stops at 95
   * until the stored state changes, so 100 means that the task has ended, even by failure.
   */
  progressOf({ state, startedAt, work }: Task): number {
    if (state !== "running") return 100;
    return Math.min(95, Math.floor(((this.clock() - startedAt) / USUAL_MS[work.type]) * 100));
  }

  settle(): void {
    for (const task of this.tasks.where("state", "running"))
      inBackground(() => this.lookAfter(task));
  }

  forgetUploads(): void {
    for (const task of this.tasks.all()) if (task.state !== "running") this.forgetUploadsOf(task);
  }

  close(): Promise<void> {
    // Has to come first: work that fails because the workshop closes would otherwise be stored as
    // failed and paid back.
    this.isClosed = true;
    this.turns.clear();
    return this.backend.workshop.close();
  }

  /**
   * Waits for nothing, so no other request can slip in between counting the account's tasks and
   * storing this one. The trial is taken after the checks, so an order refused by them leaves it
   * for the next.
   */
  private begin(
    accountId: string,
    work: Work,
    cost: number,
    photos: readonly Buffer[],
    isAwaited = false,
  ) {
    this.backend.workshop.checkReferences(accountId, work);
    this.refuseMore(accountId);
    const trial = this.trials.shift() ?? AS_USUAL;
    const points = this.priceFor(accountId, work.type, cost);
    const task: Task = {
      id: randomUUID(),
      accountId,
      work,
      points,
      isCovered: points < cost,
      startedAt: this.clock(),
      state: "running",
      hasPhotos: photos.length > 0,
      isAwaited,
    };
    const price = trial.outcome === "unaffordable" ? MORE_THAN_ANYBODY_HAS : points;
    // Together, so that no points are spent without a stored task through which they can be paid
    // back.
    this.store.transaction(() => {
      if (price > 0)
        this.backend.wallet.spend(accountId, "points", price, `生成${NAMES[work.type]}`);
      this.tasks.put(task);
      this.backend.workshop.takeUploads(accountId, work);
    });
    return { task, trial };
  }

  /**
   * Decides what becomes of a running task. Photos and waiting requests don't outlive the process,
   * so such a task is lost unless it is under way. After ten minutes any task is given up, even
   * one still being worked on. An id in `broken` has a failure yet to be stored, so that is tried
   * again.
   */
  private lookAfter(task: Task): void | Promise<void> {
    const isUnderWay = this.underWay.has(task.id);
    const isLost = (task.hasPhotos || task.isAwaited) && !isUnderWay;
    const isLate = this.clock() - task.startedAt > LONGEST_MS;
    if (isLost || isLate || this.broken.has(task.id)) return this.abandon(task);
    if (!isUnderWay) return this.carryOut(task, AS_USUAL);
  }

  private async carryOut(task: Task, trial: Trial, photos?: readonly Buffer[]): Promise<void> {
    this.conclude(task, await this.make(task, trial, photos));
  }

  /** Gives `undefined` if the work fails, or if `outcome` is "endless". */
  private async make(
    task: Task,
    { outcome, delayMs }: Trial,
    photos?: readonly Buffer[],
  ): Promise<readonly Result[] | undefined> {
    this.underWay.add(task.id);
    // The id stays in `underWay`, so the task is left running until it is late and `lookAfter`
    // gives it up.
    if (outcome === "endless") return undefined;
    try {
      // With `ref: false`, a long pause doesn't keep the process from ending.
      if (delayMs > 0) await pause(delayMs, undefined, { ref: false });
      if (outcome === "empty") return [];
      if (outcome === "failed") this.abandon(task);
      else
        return await this.takeTurn(task, () =>
          this.backend.workshop.make(task.accountId, task.id, task.work, photos),
        );
    } catch (error) {
      this.abandon(task, error);
    }
    return undefined;
  }

  private conclude(task: Task, results: readonly Result[] | undefined): void {
    if (!results || this.isClosed) return;
    try {
      this.end(task, results);
      this.underWay.delete(task.id);
    } catch (error) {
      this.abandon(task, error);
    }
  }

  /**
   * The order matters. If `fail` throws, the id stays in `broken` and the next `settle` tries
   * again. `underWay` is cleared last, since `makeGood` looks there to tell whether an awaited
   * request belongs to this run.
   */
  private abandon(task: Task, error?: unknown): void {
    if (this.isClosed) return;
    if (error) console.error("A task has failed:", error);
    this.broken.add(task.id);
    this.fail(task);
    this.broken.delete(task.id);
    this.underWay.delete(task.id);
  }

  /**
   * Accounts with less running go first: work at priority -1 overtakes waiting work at -6. The
   * count includes the task or errand itself and is taken when it joins the queue.
   */
  private takeTurn<T>({ accountId }: Pick<Task, "accountId">, work: () => Promise<T>): Promise<T> {
    return this.turns.add(work, { priority: -this.runningOf(accountId) }) as Promise<T>;
  }

  private refuseMore(accountId: string): void {
    this.backend.workshop.checkRoom(accountId);
    if (this.runningOf(accountId) >= MOST_AT_ONCE)
      throw new Refusal(429, "正在生成的任务较多，请等其中一些完成后再试");
  }

  private runningOf(accountId: string): number {
    const running = [...this.tasks.where("state", "running"), ...this.errands];
    return running.filter((each) => each.accountId === accountId).length;
  }

  /**
   * An empty list still ends as "done", but the points go back and the allowance isn't used up.
   */
  private end({ id }: Task, results: readonly Result[]): void {
    const task = this.tasks.get(id);
    // The task may have been given up and paid back in the meantime.
    if (task?.state !== "running") return;
    const { accountId, work } = task;
    this.store.transaction(() => {
      const isCovered = task.isCovered && results.length > 0;
      this.tasks.put({ ...task, state: "done", isCovered });
      if (results.length === 0) this.makeGood(task);
      const [first] = this.backend.assets.addMade(accountId, id, work, results, this.clock());
      if (first) this.tell(task, first);
      if (work.shot && first)
        this.backend.footage.addClip(accountId, work.shot, {
          generated_video_url: first.url,
          video_image_url: work.frames?.first,
          video_ratio: work.shot.ratio,
        });
    });
    // Comes after the transaction, as the references of running tasks are spared and this task
    // must no longer be among them.
    this.forgetUploadsOf(task);
  }

  private tell({ accountId, work }: Task, { id }: Asset): void {
    this.backend.pushes.send(accountId, "ai_generated", {
      title: `${NAMES[work.type]}已生成`,
      body: work.prompt,
      route: `/my/assets?id=${encodeURIComponent(id)}`,
    });
  }

  private fail({ id }: Task): void {
    const task = this.tasks.get(id);
    if (task?.state !== "running") return;
    this.store.transaction(() => {
      this.tasks.put({ ...task, state: "failed", isCovered: false });
      this.makeGood(task);
    });
    this.forgetUploadsOf(task);
  }

  private forgetUploadsOf({ accountId, work }: Task): void {
    const running = this.tasks
      .where("state", "running")
      .filter((each) => each.accountId === accountId);
    const others = running.map((each) => each.work);
    inBackground(() => this.backend.workshop.forgetUploads(accountId, work, others));
  }

  /**
   * Called within the transactions of `end` and `fail`, so that the refund goes together with the
   * change of state.
   */
  private makeGood({ id, accountId, points, work, isAwaited }: Task): void {
    if (points > 0) this.backend.wallet.earn(accountId, "points", points, "生成失败退还");
    // After a restart of the server, no notice is sent for an awaited request, as the app may repeat it by
    // itself.
    if (!work.form || (isAwaited && !this.underWay.has(id))) return;
    const title = `${NAMES[work.type]}生成失败`;
    const content = ["未消耗积分，可以修改描述后再试", work.prompt].filter(Boolean).join("：");
    const route = `${work.form}?task_no=${id}`;
    const link = { linkUrl: route, linkName: "重新生成" };
    this.backend.notices.add({ accountId, kind: "system", title, content, ...link });
    this.backend.pushes.send(accountId, "ai_generated", { title, body: work.prompt, route });
  }
}
