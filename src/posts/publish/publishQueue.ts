/*
 * Keeps a person's posts in a stored list and publishes them in turn, or turns them back into
 * drafts. Methods such as `enqueue` and `retry` only change the list; reactions set up in the
 * constructor notice this and start the work. Tabs take turns through Web Locks and tell each
 * other the current step over a BroadcastChannel. Changes of state go through `change`, which
 * refuses what `FORMER` doesn't allow, so a post cancelled during its upload can't become
 * published afterwards.
 */
import { makeAutoObservable, observableRef, reaction } from "mobx";
import { messageOf } from "../../api/ApiError";
import { session } from "../../api/Session";
import { now } from "../../kernel/clock";
import { type Decision, underKey } from "../../kernel/Decision";
import type { RecordReader } from "../../kernel/RecordReader";
import {
  isNetworkRelatedUploadError,
  shouldShowVideoUploadRetryOverlay,
} from "../../upload/uploadErrors";
import { OwnedList } from "../../saved/OwnedList";
import { postDrafts, type SeenDraft } from "../../saved/postDrafts";
import { CustomSnackBar } from "../../ui/CustomSnackBar";
import { retryOnline } from "../../upload/retryOnline";
import { withRetries } from "../../upload/withRetries";
import { wasWithdrawn } from "./createPost";
import { DeletedSinceError } from "./createPostOnce";
import { draftOf } from "./draftOf";
import { publishPost, type PublishStep } from "./publishPost";
import type { PublishRequest } from "./PublishRequest";
import { type PublishTask, QUEUE_KEY } from "./PublishTask";
import { DRAFT_IN_DOUBT, withdrawPost } from "./withdrawPost";

interface Work extends PublishStep {
  readonly taskId: string;
}

type State = PublishTask["state"];

const SUCCESS_SHOWN_MS = 3000;

/** The states that a post may have before each change. */
const FORMER: Record<State, readonly State[]> = {
  queued: ["failed", "unsaved"],
  cancelled: ["queued", "failed", "unsaved"],
  published: ["queued"],
  failed: ["queued"],
  unsaved: ["cancelled"],
};

const list = new OwnedList<PublishTask>(QUEUE_KEY, readTask);

/** Publishes posts one at a time, the oldest first. */
class PublishQueue {
  /** The step that this tab or another one is working on. */
  work: Work | undefined = undefined;
  readonly #tabs = new BroadcastChannel("publishing");

  constructor() {
    makeAutoObservable(this, { work: observableRef });
    this.#tabs.addEventListener("message", ({ data }) => this.show(data));
    const atOnce = { fireImmediately: true };
    // Fires when the queue gets something to do, also at the start for posts left from before. A
    // post added during `workInTurn` needn't fire it again, since the loop there finds it.
    reaction(
      () => this.next !== undefined,
      (isNeeded) => isNeeded && void this.workInTurn(),
      atOnce,
    );
    // Compares the ids as one string, since `filter` gives a new array each time, which would
    // count as a change. These posts don't wait for the "publishing" lock, so a draft can be saved
    // while another post uploads.
    reaction(
      () => idsOf(this.tasks.filter(isUnsentDraft)),
      () => this.tasks.filter(isUnsentDraft).forEach((task) => void this.handle(task)),
      atOnce,
    );
    reaction(
      () => idsOf(this.tasks.filter(({ state }) => state === "published")),
      (ids) => ids && this.removeSoon(ids),
      atOnce,
    );
  }

  /** The signed-in person's posts in the queue, the newest first. */
  get tasks(): PublishTask[] {
    return list.read();
  }

  /** Also deletes the `drafts`, unless they have changed since the editor saw them. */
  async enqueue(request: PublishRequest, drafts: readonly SeenDraft[]): Promise<void> {
    const owner = session.currentUser?.id;
    if (!owner) throw new Error("请先登录");
    // The request's key doubles as the task's id, so enqueuing the same request again replaces its
    // task. The id stays even if `fail` renews the key later.
    const task: PublishTask = { id: request.once, request, state: "queued" };
    const add = (tasks: PublishTask[]) => [task, ...without(task.id)(tasks)];
    await postDrafts.letGo(drafts, owner, [list.planned(add, owner)]);
  }

  retry(id: string): void {
    // Keeps `isSent` and `trace`, from which `publish` learns that an earlier try may have gone
    // through.
    void change(id, { state: "queued", failure: undefined });
  }

  async cancelToDraft(id: string): Promise<void> {
    const isStopped = await change(id, { state: "cancelled", failure: undefined });
    // On a second tap nothing changes, but the post is already cancelled and the message would be
    // wrong.
    const isCancelled = this.tasks.some((task) => task.id === id && task.state === "cancelled");
    if (!isStopped && !isCancelled) CustomSnackBar.showCenterToast("作品已发布，未存入草稿箱");
  }

  dismiss(id: string, _decision: Decision): void {
    void write(without(id));
  }

  /**
   * Posts to withdraw go before posts to publish. `findLast` gives the oldest queued post, since
   * `enqueue` adds new ones in front.
   */
  private get next(): PublishTask | undefined {
    return (
      this.tasks.find(({ state, isSent }) => state === "cancelled" && isSent) ??
      this.tasks.findLast(({ state }) => state === "queued")
    );
  }

  private async workInTurn(): Promise<void> {
    // The tabs share this lock, so one of them publishes at a time. If that tab closes, the
    // browser passes the lock on to a waiting one.
    await navigator.locks.request("publishing", async () => {
      // Relies on `handle` to move the post out of the states that `next` looks for. A post that
      // `fail` leaves queued under a new key is taken up again here.
      while (this.next) await this.handle(this.next);
    });
  }

  /** Works on a post while no other tab does. */
  private async handle({ id, state, isSent }: PublishTask): Promise<void> {
    await navigator.locks.request(`publishing ${id}`, async () => {
      // Reads the queue again, since the tab that worked before may have handled the post.
      await write((tasks) => tasks);
      const owner = session.currentUser?.id;
      const task = this.tasks.find((each) => each.id === id);
      // Also stops a second call that `saveAsDraft` sets off itself: clearing `isSent` there wakes
      // the reaction for unsent drafts, whose call waits for the lock and then finds the post gone
      // or unsaved.
      if (task?.state !== state || task.isSent !== isSent) return;
      if (state === "cancelled") await this.saveAsDraft(task, owner);
      else await this.publish(task, owner);
    });
  }

  private async publish(task: PublishTask, owner: string | undefined): Promise<void> {
    // These values date from before this try, so `firstTriedAt` is undefined the first time,
    // although `onSending` marks the post as sent along the way.
    const { id, request, isSent, trace } = task;
    const { signal, stop } = this.whileIn("queued", id);
    let postId: string;
    try {
      postId = await publishPost(request, {
        signal,
        onStep: (step) => this.tell({ taskId: id, ...step }),
        onUploaded: (items) => edit(id, (each) => withRequest(each, { items }), owner),
        onSending: () => edit(id, asSent, owner),
        firstTriedAt: isSent ? trace?.since : undefined,
      });
    } catch (failure) {
      // After an abort the post has left "queued" or the person has signed out, so there is no
      // failure to record.
      if (!signal.aborted) await fail(id, failure, owner);
      return;
    } finally {
      stop();
      this.tell(undefined);
    }
    // False if the post was cancelled at the last moment. It then stays cancelled, and since it
    // was sent, `next` picks it to be withdrawn.
    if (await change(id, { state: "published", postId }, owner))
      CustomSnackBar.showCenterToast("发布成功！");
  }

  private async saveAsDraft(task: PublishTask, owner: string | undefined): Promise<void> {
    const { id, request, isSent } = task;
    const { signal, stop } = this.whileIn("cancelled", id);
    try {
      const isUnseen = !isSent || (await this.withdraw(task, signal));
      // Recorded before the draft is saved, so that another try after a failed save doesn't
      // withdraw the post again.
      if (isUnseen) await edit(id, (sent) => ({ ...sent, isSent: false }), owner);
      // The draft is saved even if the withdrawal is in doubt; the message below tells the two
      // cases apart. The removal from the queue is handed over in the same call.
      await postDrafts.save(draftOf(request), [], owner, [list.planned(without(id), owner)]);
      CustomSnackBar.showCenterToast(isUnseen ? "已保存到草稿箱" : DRAFT_IN_DOUBT);
    } catch (failure) {
      if (signal.aborted) return;
      const text = `保存草稿失败：${messageOf(failure)}`;
      await change(id, { state: "unsaved", failure: text }, owner);
      CustomSnackBar.showCenterToast(text);
    } finally {
      stop();
    }
  }

  private withdraw({ id, request, trace }: PublishTask, signal: AbortSignal): Promise<boolean> {
    const ask = () => withRetries(() => withdrawPost(request.once, trace, signal), signal);
    const onLost = () => this.tell({ taskId: id, name: "offline", progress: 0 });
    return retryOnline(ask, signal, onLost).finally(() => this.tell(undefined));
  }

  /** Gives a signal that aborts when the post changes its state, in any tab, or when the person signs out. */
  private whileIn(state: State, id: string): { signal: AbortSignal; stop: () => void } {
    const wanted = new AbortController();
    // `handle` has just seen the post in this state, so the condition starts out true and its
    // first change aborts the work. Callers must call `stop`, or the reaction lives on.
    const stop = reaction(
      () => this.tasks.some((task) => task.id === id && task.state === state),
      (isWanted) => !isWanted && wanted.abort(),
    );
    return { signal: wanted.signal, stop };
  }

  private tell(work: Work | undefined): void {
    // Needed as well, since a BroadcastChannel doesn't deliver a message to the object that sent
    // it.
    this.show(work);
    this.#tabs.postMessage(work);
  }

  private show(work: Work | undefined): void {
    this.work = work;
  }

  private removeSoon(ids: string): void {
    // Read now, since somebody else may be signed in when the timer fires. Timers may overlap, as
    // removing an id that is already gone changes nothing.
    const owner = session.currentUser?.id;
    const removeAll = () => ids.split(" ").forEach((id) => void write(without(id), owner));
    setTimeout(removeAll, SUCCESS_SHOWN_MS);
  }
}

/** Posts that were sent are withdrawn one at a time, since some servers can't tell two alike apart. */
const isUnsentDraft = ({ state, isSent }: PublishTask) => state === "cancelled" && !isSent;

const idsOf = (tasks: readonly PublishTask[]) => tasks.map(({ id }) => id).join(" ");

function readTask({ source }: RecordReader): PublishTask {
  return source as unknown as PublishTask;
}

/** Goes on if the phone can't store the change, since `tasks` has it anyway until a reload. */
const write = (edit: (tasks: PublishTask[]) => PublishTask[], owner?: string): Promise<void> =>
  list.change(edit, owner).catch((failure: unknown) => console.warn("Not stored", failure));

async function change(
  id: string,
  changes: Pick<PublishTask, "state" | "failure" | "postId">,
  owner?: string,
): Promise<boolean> {
  const isDue = (task: PublishTask) => task.id === id && FORMER[changes.state].includes(task.state);
  let isChanged = false;
  // Judges the state inside the edit, on the list that is being changed. For example, `published`
  // is refused for a task that is `cancelled` by then: the list stays as it is and the result is
  // false.
  await write((tasks) => {
    isChanged = tasks.some(isDue);
    return tasks.map((task) => (isDue(task) ? { ...task, ...changes } : task));
  }, owner);
  return isChanged;
}

/**
 * Unlike `change`, this doesn't look at the state, so it also reaches a post that was cancelled
 * meanwhile.
 */
const edit = (id: string, changed: (task: PublishTask) => PublishTask, owner?: string) =>
  write((tasks) => tasks.map((task) => (task.id === id ? changed(task) : task)), owner);

const withRequest = (task: PublishTask, changes: Partial<PublishRequest>): PublishTask => ({
  ...task,
  request: { ...task.request, ...changes },
});

/**
 * Keeps the first `since` but drops `until`. A post sent at 100 that failed at 200 has the span
 * 100 to 200; when it is sent again, the span is open from 100 until the next failure closes it.
 */
function asSent(task: PublishTask): PublishTask {
  const { title, items } = task.request;
  const trace = { title, fileUrl: items[0]?.url, since: task.trace?.since ?? now() };
  return { ...task, isSent: true, trace };
}

/**
 * An `until` that is already set stays, for example if a retry fails during its uploads, before
 * anything is sent again. A post that was never sent has no trace to close.
 */
const asEnded = ({ trace, ...task }: PublishTask): PublishTask => ({
  ...task,
  trace: trace && { ...trace, until: trace.until ?? now() },
});

/** Lets the editor offer another upload, should the post become a draft. */
const withFailedVideo = (task: PublishTask): PublishTask =>
  withRequest(task, {
    items: task.request.items.map((item) =>
      item.kind === "video" && !item.url ? { ...item, hasFailed: true } : item,
    ),
  });

const without = (id: string) => (tasks: PublishTask[]) => tasks.filter((task) => task.id !== id);

async function fail(id: string, failure: unknown, owner: string | undefined): Promise<void> {
  if (wasWithdrawn(failure)) {
    // The old key belongs to the withdrawn post, so another try needs a new one. A deleted post
    // gets one too, for the case that its author retries it.
    const renewed = (task: PublishTask) => withRequest(task, { once: underKey(task.request.once) });
    await edit(id, renewed, owner);
    // The post is sent again, unless its author has deleted it.
    if (!(failure instanceof DeletedSinceError)) return;
  }
  const text = isNetworkRelatedUploadError(failure) ? "网络异常，请稍后再试" : messageOf(failure);
  await edit(id, asEnded, owner);
  if (shouldShowVideoUploadRetryOverlay(failure)) await edit(id, withFailedVideo, owner);
  // Comes last, so that whoever sees "failed" finds the closed trace and the marked video already
  // in place.
  await change(id, { state: "failed", failure: text }, owner);
  CustomSnackBar.showCenterToast(`发布失败：${text}`);
}

export const publishQueue = new PublishQueue();
