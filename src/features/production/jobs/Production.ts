import { makeAutoObservable, observable, when } from "mobx";
import { isPassing, messageOf } from "../../../api/ApiError";
import type { ScriptModel } from "../../../api/scripts/ScriptModel";
import { bestEffort } from "../../../kernel/bestEffort";
import { now } from "../../../kernel/clock";
import { KeyedQueue } from "../../../kernel/KeyedQueue";
import { RequestKey } from "../../../kernel/RequestKey";
import { Scope } from "../../../kernel/Scope";
import { inOneTab } from "../../../platform/inOneTab";
import { type Belongings, lossesBetween, namesOf } from "../../../scripts/losses";
import { isSame } from "../../../scripts/merge";
import type { ScriptWork } from "../../../scripts/ScriptWork";
import { CustomSnackBar } from "../../../ui/CustomSnackBar";
import { retryOnline } from "../../../upload/retryOnline";
import { loadFaces } from "../faces/faces";
import { awaitTask } from "./awaitTask";
import { type Batch, clearFor, type Made, type Job, putInto, submit } from "./Job";
import type { JobBook } from "./JobBook";
import { placeOf, shotPlace, type Wish } from "./Wish";
import { type Brief, writeBrief } from "./writeBrief";

export const FAILURES = {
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

const NOTHING: Belongings = new Map();

const IN_ASSETS = "剧本保持原样，新生成的内容在“我的资产”里";
const UNPLACED = {
  shots: "剧本保持原样",
  picture: IN_ASSETS,
  clip: IN_ASSETS,
  film: "剧本保持原样",
};

export interface Progress {
  readonly title: string;
  readonly done: number;
  readonly failed: number;
  readonly size: number;
}

/** Jobs continue when the page closes. */
export class Production {
  readonly scope = new Scope();
  readonly work: ScriptWork;
  readonly #book: JobBook;
  readonly #lanes = new KeyedQueue();
  /** Keys of the jobs that wait in a lane or are being fulfilled. */
  private readonly taken = observable.set<string>();
  readonly #dropped = new Map<string, number>();
  private viewers = 0;

  /** To be called by `openProduction`. */
  constructor(work: ScriptWork, book: JobBook) {
    this.work = work;
    this.#book = book;
    this.scope.add(() => work.end());
    makeAutoObservable<this, "taken">(this, { scope: false, work: false, taken: false });
  }

  get jobs(): ReadonlyMap<string, Job> {
    return new Map(this.#book.read().map((job) => [placeOf(job.wish), job]));
  }

  isMaking(place: string): boolean {
    const job = this.jobs.get(place);
    return job !== undefined && job.failure === undefined;
  }

  failureAt(place: string): string | undefined {
    return this.jobs.get(place)?.failure;
  }

  progressOf(batchId: string): Progress | undefined {
    const jobs = [...this.jobs.values()].filter(
      ({ batch, wish }) => batch?.id === batchId && batch.kind === wish.kind,
    );
    const open = jobs.filter(({ failure }) => failure === undefined).length;
    if (open === 0) return undefined;
    const { size, title } = jobs[0]!.batch!;
    const failed = jobs.length - open;
    return { title, size, failed, done: size - open - failed };
  }

  /** The jobs may replace what the person has `agreed` to lose. */
  async ask(wishes: readonly Wish[], agreed: Belongings = NOTHING, batch?: Batch): Promise<void> {
    const names = new Set(namesOf(agreed));
    const jobs = wishes.map((wish) => ({
      wish,
      agreed: namesOf(this.formerOf(wish)).filter((name) => names.has(name)),
    }));
    for (const job of await this.#book.add(jobs, batch)) this.take(job);
  }

  async stop(batchId: string): Promise<void> {
    const progress = this.progressOf(batchId);
    if (!progress) return;
    await this.#book.stop(batchId);
    this.tell(`已停止，完成${progress.done}/${progress.size}。正在生成的仍会完成`);
  }

  async giveUp(place: string): Promise<void> {
    const job = this.jobs.get(place);
    if (!job) return;
    await this.#book.remove([job.key]);
    this.tell(job.brief ? "已停止等待。正在生成的仍会完成" : "已停止");
  }

  enter(): void {
    this.viewers++;
  }

  leave(): void {
    this.viewers--;
    this.endIfIdle();
  }

  /** Failed jobs wait until the person starts them again. */
  resume(): void {
    for (const job of this.#book.read()) if (!job.failure) this.take(job);
  }

  private formerOf(wish: Wish, agreed?: readonly string[]): Belongings {
    const { script } = this.work;
    return lossesBetween(script, clearFor(script, wish), new Set(agreed));
  }

  private take({ key, lane, wish }: Job): void {
    if (this.taken.has(key)) return;
    this.taken.add(key);
    // Clips may have to wait for new pictures, so each kind of job has its own queue.
    void this.#lanes.run(`${lane} ${wish.kind}`, async () => {
      await this.waitForPicture(key);
      // Another tab may be working on the same job.
      await inOneTab(`job ${key}`, async () => {
        const job = this.#book.find(key);
        if (job && !this.scope.ended) await this.fulfil(job);
      });
      this.release(key);
    });
  }

  private async waitForPicture(key: string): Promise<void> {
    const isComing = () => {
      const wish = this.#book.find(key)?.wish;
      return (
        wish?.kind === "clip" && this.isMaking(shotPlace("picture", wish.sceneId, wish.shotNumber))
      );
    };
    await when(() => !isComing(), { signal: this.scope.signal }).catch(() => {});
  }

  private release(key: string): void {
    this.taken.delete(key);
    this.endIfIdle();
  }

  private endIfIdle(): void {
    if (this.viewers === 0 && this.taken.size === 0) this.scope.end();
  }

  private async fulfil({ key }: Job): Promise<void> {
    try {
      const answer = await retryOnline(() => this.send(key), this.scope.signal);
      const job = this.#book.find(key);
      if (!answer || !job?.brief) return;
      const made = await this.complete(job, answer);
      // If the production ends before the result is in the script, the next one puts it there.
      bestEffort(this.#book.update(key, { made }));
      this.scope.signal.throwIfAborted();
      // The server may have put the result into the script itself.
      await this.work.refresh().catch(() => {});
      const isPlaced = await this.place(job.brief, made, job.agreed);
      const fulfilled = this.#book.find(key) ?? job;
      const removal = this.#book.remove([key]);
      // Tells the outcome before waiting for the `removal`, since the batch may be stopped meanwhile.
      if (isPlaced) this.tellSuccess(fulfilled);
      else this.tell(UNPLACED[job.wish.kind]);
      await removal;
    } catch (error) {
      if (this.scope.ended) return;
      const failure = messageOf(error);
      // Without a brief, a retry reads the script again and uses its newest texts.
      const changes = { failure, brief: undefined, isOver: !isPassing(error) };
      // If the phone is full, this change is lost with a reload.
      await this.#book.update(key, changes).catch(() => {});
      const job = this.#book.find(key);
      if (job) this.tellFailure(job, failure);
    }
  }

  private async send(key: string): Promise<Made | undefined> {
    const job = this.#book.find(key);
    if (!job) return undefined;
    if (job.made) return job.made;
    if (job.taskNumber) return { urls: [], taskId: job.taskNumber };
    // Loads changes before the call, since the server replaces the old content.
    await this.work.refresh();
    if (!(await this.isStillWanted(job))) return this.drop(job);
    // Sends a stored brief again even if the script has changed, since only the answer may have been lost.
    const brief = job.brief ?? (await this.write(job.wish));
    // An unchanged brief keeps its key for a retry, so that the server doesn't make the same thing twice.
    const once = new RequestKey(job.once);
    const name = once.for(brief);
    await this.#book.update(key, { brief, once: once.kept });
    if (!this.#book.find(key)) return undefined;
    // The server also reads its own copy of the script.
    await this.work.save();
    this.scope.signal.throwIfAborted();
    return submit(brief, name);
  }

  private async drop({ key, batch }: Job): Promise<undefined> {
    const removal = this.#book.remove([key]);
    if (batch) this.tellEndOf(batch);
    await removal;
  }

  private async isStillWanted(job: Job): Promise<boolean> {
    const { wish, agreed = [], once, batch } = job;
    if (this.formerOf(wish, agreed).size === 0) return true;
    // Perhaps the server's answer was lost, or another device has made the new content.
    if (once || agreed.length === 0) {
      if (!once) this.tell("这里已有新内容");
      return false;
    }
    const clear = (script: ScriptModel) => clearFor(script, wish);
    if (await this.work.gate.opensFor(clear, new Set(agreed))) return true;
    if (batch?.kind === wish.kind)
      this.#dropped.set(batch.id, (this.#dropped.get(batch.id) ?? 0) + 1);
    return false;
  }

  private async place(brief: Brief, made: Made, agreed?: readonly string[]): Promise<boolean> {
    if (!putInto(this.work.script, brief, made)) return false;
    const put = (script: ScriptModel) => putInto(script, brief, made) ?? script;
    if (!(await this.work.gate.opensFor(put, new Set(agreed)))) return false;
    this.scope.signal.throwIfAborted();
    this.work.change((script) => {
      const next = put(script);
      return isSame(next.toMap(), script.toMap()) ? script : next;
    });
    return true;
  }

  private async write(wish: Wish): Promise<Brief> {
    // Loads the characters' faces first, which the picture should show.
    if (wish.kind === "picture" && this.work.script.characters.some(({ faceId }) => faceId))
      await loadFaces().catch(() => {});
    return writeBrief(this.work.script, wish);
  }

  private async complete({ key, wish, taskNumber, taskBegunAt }: Job, made: Made): Promise<Made> {
    if (!made.taskId || made.urls.length > 0) return made;
    const begunAt = taskBegunAt ?? now();
    await this.#book.update(key, { taskNumber: made.taskId, taskBegunAt: begunAt });

    const kind = wish.kind === "clip" ? "clip" : "picture";
    const task = { id: made.taskId, kind, begunAt, isNew: !taskNumber } as const;
    return { urls: [await awaitTask(task, this.scope.signal)] };
  }

  private tellSuccess({ wish, batch }: Job): void {
    if (!batch) this.tell(this.subjectOf(wish) + SUCCESSES[wish.kind]);
    else if (batch.kind === wish.kind) this.tellEndOf(batch);
  }

  /** Names the episode of a film, since several films may be in the making. */
  private subjectOf(wish: Wish): string {
    if (wish.kind !== "film") return "";
    const episode = this.work.script.episodes.find(({ id }) => id === wish.episodeId);
    return episode ? `第${episode.episodeNumber}集` : "";
  }

  private tellFailure({ wish, batch }: Job, failure: string): void {
    this.tell(`${FAILURES[wish.kind]}：${failure}`);
    if (batch) this.tellEndOf(batch);
  }

  private tellEndOf({ id, kind, size, success, partly }: Batch): void {
    if (this.progressOf(id)) return;
    const failed = this.#book
      .read()
      .filter(({ batch, wish }) => batch?.id === id && wish.kind === kind).length;
    const missing = failed + (this.#dropped.get(id) ?? 0);
    this.#dropped.delete(id);
    this.tell(missing === 0 ? success : `${partly}：成功 ${size - missing}/${size}`);
  }

  private tell(text: string): void {
    if (this.viewers > 0) CustomSnackBar.showCenterToast(text);
  }
}
