import { randomUUID } from "node:crypto";
import type { Asset, Assets, Work } from "./Assets";
import type { Wallet } from "../economy/Wallet";
import type { Footage } from "./Footage";
import { Refusal } from "../Refusal";
import type { Collection, Store } from "../store";

export interface Task {
  readonly id: string;
  readonly accountId: string;
  readonly work: Work;
  /** What was paid for it. */
  readonly points: number;
  readonly startedAt: number;
  readonly endsAt: number;
  readonly state: "running" | "done" | "failed";
}

const DURATIONS_MS = { image: 4000, video: 8000 };
const NAMES = { image: "图片", video: "视频" };

/** A prompt with this word fails, so that failures can be tried out. */
const FAILING = "失败";
export const FAILURE_TEXT = "生成失败，请换个描述再试";

/** Work that takes its time. What comes of it belongs to the person; what fails costs nothing. */
export class Tasks {
  private readonly tasks: Collection<Task>;

  constructor(
    private readonly store: Store,
    private readonly clock: () => number,
    private readonly wallet: Wallet,
    private readonly assets: Assets,
    private readonly footage: Footage,
  ) {
    this.tasks = store.collection("tasks");
  }

  submit(accountId: string, work: Work, points = 0): Task {
    return this.start(accountId, work, points, DURATIONS_MS[work.type]);
  }

  /** For the calls that answer with the pictures themselves. */
  finishAtOnce(accountId: string, work: Work): Asset[] {
    const task = this.start(accountId, work, 0, 0);
    const assets = this.resultsOf(this.find(accountId, task.id));
    if (assets.length === 0) throw new Refusal(422, FAILURE_TEXT);
    return assets;
  }

  /** Answers for another person's task as if it didn't exist. */
  find(accountId: string, id: string): Task {
    this.settle();
    const task = this.tasks.get(id);
    if (task?.accountId !== accountId) throw new Refusal(404, "任务不存在");
    return task;
  }

  resultsOf(task: Task): Asset[] {
    return this.assets.madeBy(task.id);
  }

  /** In percent. */
  progressOf({ state, startedAt, endsAt }: Task): number {
    if (state !== "running") return 100;
    return Math.floor(((this.clock() - startedAt) / (endsAt - startedAt)) * 100);
  }

  /** Ends the tasks whose time has come. */
  settle(): void {
    const now = this.clock();
    for (const task of this.tasks.where("state", "running"))
      if (task.endsAt <= now) this.store.transaction(() => this.end(task));
  }

  private start(accountId: string, work: Work, points: number, durationMs: number): Task {
    const startedAt = this.clock();
    const task: Task = {
      id: randomUUID(),
      accountId,
      work,
      points,
      startedAt,
      endsAt: startedAt + durationMs,
      state: "running",
    };
    this.store.transaction(() => {
      if (points > 0) this.wallet.spend(accountId, "points", points, `生成${NAMES[work.type]}`);
      this.tasks.put(task);
    });
    return task;
  }

  private end(task: Task): void {
    const { id, accountId, work, points, endsAt } = task;
    if (work.prompt.includes(FAILING)) {
      this.tasks.put({ ...task, state: "failed" });
      if (points > 0) this.wallet.earn(accountId, "points", points, "生成失败退还");
      return;
    }
    this.tasks.put({ ...task, state: "done" });
    const [first] = this.assets.make(accountId, id, work, endsAt);
    if (work.shot && first)
      this.footage.changeShot(accountId, work.shot, {
        generated_video_url: first.url,
        video_generation_status: "completed",
      });
  }
}
