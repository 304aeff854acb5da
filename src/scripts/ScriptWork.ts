import { makeAutoObservable, observableRef, runInAction } from "mobx";
import { ApiError, isPassing, messageOf } from "../api/ApiError";
import type { ChatMessageModel } from "../api/scripts/ChatMessageModel";
import { type SavedScript, unsavedScript } from "../api/scripts/projects";
import { ScriptLinks } from "../api/scripts/ScriptLinks";
import type { ScriptModel } from "../api/scripts/ScriptModel";
import { session } from "../api/Session";
import { bestEffort } from "../kernel/bestEffort";
import { now } from "../kernel/clock";
import { KeyedQueue } from "../kernel/KeyedQueue";
import { pause } from "../kernel/pause";
import { keptScripts } from "../saved/keptScripts";
import { appLifecycle } from "../platform/appLifecycle";
import { onServersReturn } from "../platform/serversReturn";
import { findPart, removeParts } from "./changePart";
import { RESTORABLE } from "./losses";
import { isSame } from "./merge";
import { type LastChange, withoutChange } from "./LastChange";
import { ReplaceGate } from "./ReplaceGate";
import {
  type Rewording,
  rewordingsBetween,
  withKeptNotice,
  withAnswer,
  withTheirs,
} from "./rewordings";
import { type ScriptCopy, scriptCopies, type Sending } from "./scriptCopies";
import { fetchScript, sendScript } from "./sync/scriptServer";
import { Unfinished } from "./sync/Unfinished";

type SavingState = "saved" | "unsaved" | "saving" | "failed";

/** How often a save is tried. Another device may save between loading and saving each time. */
const MOST_TRIES = 8;

/** How long a person waits for changes from other devices. After that they see the phone's copy. */
const PATIENCE_MS = 1000;

/**
 * While somebody types, the script is stored on the phone at most this often. Writing a long one takes a
 * moment, which would hold up the typing.
 */
const KEEP_EVERY_MS = 500;

/**
 * The script as it was when the person sent the assistant a request. Whatever differs from it counts as the
 * person's own writing, so changes by other devices and by other answers are added here, too.
 */
export interface Basis {
  script: ScriptModel;
  /** The script without anything from the answer, which the person gets back by undoing the answer. */
  former: ScriptModel;
}

/**
 * One open script, shared by all pages that show it. Each change is stored on the phone within a moment.
 * `save` sends it to the server, merged with the changes of other devices.
 *
 * Characters, episodes, scenes and lines keep the id with which they were created, `crypto.randomUUID()`. The
 * server and the assistant know them once they are saved.
 */
export class ScriptWork {
  /** The newest version. It is never altered: each change creates a new object. */
  script: ScriptModel;
  state: SavingState;
  /** Why the last save failed. */
  problem = "";
  /** How many steps of the last save were completed although it failed. */
  stepsDone = 0;
  /** How often the person has saved. Parts that existed at a save can't be discarded any more. */
  saveCount = 0;
  readonly gate = new ReplaceGate(() => this.script);
  /** The ids of parts that the person has added and may still discard. Saves leave these parts out. */
  readonly tentative = new Set<string>();
  lastChange: LastChange | undefined;

  readonly #owner: string | undefined;
  readonly #saves = new KeyedQueue();
  readonly #bases = new Set<Basis>();
  #known: SavedScript;
  #sending: Sending | undefined;
  #rewordings: readonly Rewording[];
  #isDeleted = false;
  #cancelRetry: (() => void) | undefined;
  /** The phone's copy, as this tab last read or wrote it. */
  #seen: ScriptCopy;
  readonly #keeps = new KeyedQueue();
  #nextKeep: Promise<void> | undefined;
  #keptAt = 0;
  #keepNow: (() => void) | undefined;
  readonly #whenEnded: (kept: Promise<void>) => void;

  /** To be called by `openScript`, so that all pages share one object for each script. */
  constructor(
    copy: ScriptCopy,
    owner: string | undefined,
    whenEnded: (kept: Promise<void>) => void,
  ) {
    const { script, known, sending, rewordings = [], lastChange } = copy;
    this.#seen = copy;
    this.script = script;
    this.#known = known;
    this.#sending = sending;
    this.#rewordings = rewordings;
    this.lastChange = lastChange;
    this.#owner = owner;
    this.#whenEnded = whenEnded;
    this.state = this.#restingState;
    makeAutoObservable(this, { lastChange: observableRef });
  }

  /** The chat with the assistant, the oldest message first. */
  get messages(): readonly ChatMessageModel[] {
    return this.script.dialogHistory;
  }

  /**
   * Whether the last save had to leave something out: some servers can't remove a part or change a character.
   */
  isAheadOfServer(): boolean {
    return new ScriptLinks(this.script.id, this.#owner).isAhead;
  }

  /** Changes the script. `edit` must find parts by their ids, since the script may have changed meanwhile. */
  change(edit: (script: ScriptModel) => ScriptModel): void {
    const { id, dialogHistory } = this.script;
    const edited = edit(this.script);
    if (edited === this.script) return;
    for (const basis of this.#bases) basis.former = edit(basis.former);
    this.#replace(edited.copyWith({ id, dialogHistory, updatedAt: new Date(now()) }));
  }

  /** Adds a message to the chat, or replaces the one with the same id. */
  say(message: ChatMessageModel): void {
    const isNew = this.messages.every(({ id }) => id !== message.id);
    const dialogHistory = isNew
      ? [...this.messages, message]
      : this.messages.map((each) => (each.id === message.id ? message : each));
    this.#replace(this.script.copyWith({ dialogHistory }));
  }

  /**
   * To be called when a request goes to the assistant. What the person writes from then on survives the
   * answer, until `release` is called.
   */
  takeBasis(): Basis {
    const basis = { script: this.script, former: this.script };
    this.#bases.add(basis);
    return basis;
  }

  release(basis: Basis): void {
    this.#bases.delete(basis);
  }

  /**
   * Merges the assistant's answer into the script. Returns false if the person refuses because of what they
   * would lose.
   */
  async takeAnswer(
    basis: Basis,
    answer: (script: ScriptModel) => ScriptModel,
    agreed = new Set<string>(RESTORABLE),
  ): Promise<boolean> {
    const join = (script: ScriptModel) => withAnswer(basis.script, script, answer(basis.script));
    if (!(await this.gate.opensFor(join, agreed))) return false;
    runInAction(() => {
      const answered = answer(basis.script);
      const script = withAnswer(basis.script, this.script, answered);
      // Adds the answer to the bases of other requests, whose answers are still to come. Otherwise it would
      // count as the person's own writing there.
      for (const other of this.#bases) {
        if (other === basis) continue;
        other.script = withAnswer(basis.script, other.script, answered);
        other.former = withAnswer(basis.script, other.former, answered);
      }
      this.#rewordings = [...this.#rewordings, ...rewordingsBetween(this.script, script)];
      this.#replace(script);
    });
    return true;
  }

  /** Lets the person undo an answer. To be called after the chat has told what the answer changed. */
  noteChange({ former }: Basis): void {
    this.#offerBack(former, this.script, false);
  }

  /**
   * Undoes the last change, or redoes it, and adds `said` to the chat. Returns false if there is nothing to
   * do.
   */
  takeBack(said: ChatMessageModel): boolean {
    const { script, lastChange } = this;
    if (!lastChange) return false;
    const { result, kept } = withoutChange(lastChange, script);
    if (isSame(result.toMap(), script.toMap())) return false;
    const dialogHistory = [...script.dialogHistory, said];
    const told = result.copyWith({ dialogHistory, updatedAt: new Date(now()) });
    this.#replace(withKeptNotice(told, kept, "这些地方后来改过，已保留现在的样子："));
    this.#offerBack(script, this.script, !lastChange.isTakenBack);
    return true;
  }

  #offerBack(before: ScriptModel, after: ScriptModel, isTakenBack: boolean): void {
    this.lastChange = {
      messageId: this.messages.at(-1)!.id,
      before: withoutChat(before),
      after: withoutChat(after),
      isTakenBack,
    };
    this.#keepSoon();
  }

  /**
   * Saves because the person asked for it. What is in the script now can't be discarded later, even if this
   * fails.
   */
  save(): Promise<boolean> {
    this.saveCount++;
    return this.sync();
  }

  /** Stores the script on the phone. Returns false if that fails, such as on a full phone. */
  keepOnPhone(): Promise<boolean> {
    return this.#keep().then(
      () => true,
      () => false,
    );
  }

  /**
   * Saves to the server. Returns whether the server has everything that was in the script at the call. If the
   * network or the server fails, the save is repeated once they are back.
   */
  sync(): Promise<boolean> {
    return this.#inTurn(async () => {
      this.#cancelRetry?.();
      this.state = "saving";
      this.problem = "";
      try {
        await this.#saveAll();
        runInAction(() => (this.state = this.#restingState));
        return true;
      } catch (failure) {
        runInAction(() => {
          this.state = "failed";
          this.problem = messageOf(failure);
          this.stepsDone = failure instanceof Unfinished ? failure.stepsDone : 0;
        });
        if (isPassing(failure)) this.#cancelRetry = onServersReturn(() => void this.sync());
        return false;
      }
    });
  }

  /** Loads and merges what other devices have saved. */
  refresh(): Promise<void> {
    return this.#inTurn(async () => {
      if (this.#sending) await this.#send();
      await this.#takeNewer();
    });
  }

  /**
   * Like `refresh`, but waits only a moment and never rejects, since the person can go on with the phone's
   * copy.
   */
  async catchUp(): Promise<void> {
    await Promise.race([this.refresh().catch(() => {}), pause(PATIENCE_MS)]);
  }

  /** Removes a deleted script from the phone. */
  async forget(): Promise<void> {
    this.#isDeleted = true;
    this.state = "saved";
    await Promise.all([
      // Waits for a write that is under way, since it would bring the copy back.
      this.#keeps.run("", () => scriptCopies.delete(this.script.id, this.#owner)),
      new ScriptLinks(this.script.id, this.#owner).delete(),
      keptScripts.remove(this.script.id),
    ]);
  }

  /** To be called by each page that has opened the script, when the page closes. */
  end(): void {
    this.#keepNow?.();
    this.#whenEnded(this.#keeps.run("", () => {}));
  }

  get #restingState(): SavingState {
    return this.#isDeleted || this.script === this.#known.script ? "saved" : "unsaved";
  }

  /**
   * The script without its tentative parts, since some servers can't remove a part once it was saved. Parts
   * that the server or the assistant already has stay in.
   */
  get #settled(): ScriptModel {
    const givenAway = [this.#known, ...this.#bases];
    const ids = [...this.tentative].filter(
      (id) => !givenAway.some(({ script }) => findPart(script, id)),
    );
    return ids.length > 0 ? removeParts(this.script, ids) : this.script;
  }

  #inTurn<Result>(work: () => Promise<Result>): Promise<Result> {
    return this.#saves.run("", () => runInAction(work));
  }

  #replace(script: ScriptModel): void {
    this.script = script;
    if (this.state !== "saving") this.state = this.#restingState;
    this.#keepSoon();
  }

  /**
   * Stores the script on the phone. This happens at once if the last time was a while ago, or else after
   * `KEEP_EVERY_MS` or when the app goes to the background.
   */
  #keepSoon(): void {
    if (this.#keepNow) return;
    const keep = () => {
      clearTimeout(timer);
      forget();
      this.#keepNow = undefined;
      bestEffort(this.#keep());
    };
    this.#keepNow = keep;
    const forget = appLifecycle.observe(keep);
    // Browsers cut a delay to 32 bits: one far below zero can become a wait of days.
    const timer = setTimeout(keep, Math.max(0, this.#keptAt + KEEP_EVERY_MS - now()));
  }

  /**
   * Writes the phone's copy. Calls that come while a write is waiting share that write, since it takes the
   * newest script.
   */
  #keep(): Promise<void> {
    this.#keptAt = now();
    return (this.#nextKeep ??= this.#keeps.run("", async () => {
      this.#nextKeep = undefined;
      if (this.#isDeleted) return;
      const copy = {
        script: this.script,
        known: this.#known,
        sending: this.#sending,
        rewordings: this.#rewordings,
        lastChange: this.lastChange,
      };
      this.#seen = await scriptCopies.keep(copy, this.#seen, this.#owner);
      if (this.#seen.script !== copy.script) runInAction(() => this.#takeFromTab(copy));
    }));
  }

  /**
   * Merges in what another tab has stored. The phone's copy already combines that with `sent`, so only what
   * was typed here since then is added.
   */
  #takeFromTab(sent: ScriptCopy): void {
    const { script, known, rewordings = [], lastChange } = this.#seen;
    if (this.lastChange === sent.lastChange) this.lastChange = lastChange;
    this.script = withTheirs(sent.script, this.script, script, this.#rewordings);
    this.#rewordings = [...new Set([...rewordings, ...this.#rewordings])];
    if (this.#known === sent.known && !this.#sending) this.#known = known;
    if (this.state !== "saving") this.state = this.#restingState;
  }

  async #saveAll(): Promise<void> {
    if (this.#isDeleted) return;
    // An earlier save got no answer, perhaps before a reload. Sends the same again first, to learn whether it
    // arrived.
    if (this.#sending) await this.#send();
    for (let tries = 0; tries < MOST_TRIES; tries++) {
      const isKnown = this.#known.revision > 0 && this.#restingState === "saved";
      if (isKnown || (await this.#send())) return;
    }
    throw new ApiError("剧本正在其他设备上更新，请稍后重试");
  }

  /**
   * Sends the script. Returns false if another device has saved first. Its changes are merged in then, so
   * that the caller can try again.
   */
  async #send(): Promise<boolean> {
    session.insistOn(this.#owner, "请重新打开剧本");
    // Merges in first what other tabs have stored, since texts that were deleted there mustn't be saved from
    // here.
    if (!this.#sending) await this.keepOnPhone();
    const sending = this.#sending ?? { script: this.#settled, key: crypto.randomUUID() };
    this.#sending = sending;
    await this.keepOnPhone();
    try {
      const { revision, listed } = await sendScript(
        sending.script,
        this.#known,
        sending.key,
        this.#owner,
      );
      this.#sending = undefined;
      this.#know({ script: sending.script, revision });
      bestEffort(keptScripts.put(listed));
      return true;
    } catch (failure) {
      const status = statusOf(failure);
      if (failure instanceof Unfinished && !isPassing(failure)) {
        await this.#takeArrived(sending.script);
        if (status === 409) return false;
      }
      if (status >= 400 && status < 500) this.#sending = undefined;
      if (status !== 409 && status !== 404) throw failure;
      await this.#takeNewer();
      return false;
    }
  }

  async #takeNewer(): Promise<void> {
    const newest = await this.#fetchNewest();
    if (newest.revision === this.#known.revision) return;
    runInAction(() => {
      this.#tellBases(newest);
      this.script = withTheirs(this.#known.script, this.script, newest.script, this.#rewordings);
      this.#know(newest);
    });
  }

  #tellBases(newest: SavedScript): void {
    const { script: known } = this.#known;
    // If the server stores each part by itself, the assistant may already have saved its answer there.
    const mayHoldAnswer = new ScriptLinks(this.script.id, this.#owner).exist;
    for (const basis of this.#bases) {
      basis.script = withTheirs(known, basis.script, newest.script);
      if (!mayHoldAnswer) basis.former = withTheirs(known, basis.former, newest.script);
    }
  }

  /**
   * Ends a save of which only a part may have arrived. Merges the server's version with all that was `sent`,
   * and then with what was typed since, so that the next save sends the rest.
   */
  async #takeArrived(sent: ScriptModel): Promise<void> {
    const newest = await this.#fetchNewest(sent);
    runInAction(() => {
      this.#tellBases(newest);
      const joined = withTheirs(this.#known.script, sent, newest.script, this.#rewordings);
      this.script = withTheirs(sent, this.script, joined, this.#rewordings);
      this.#sending = undefined;
      this.#know(newest);
    });
  }

  /**
   * Loads the server's version. If the script was deleted on another device but has unsaved changes here, it
   * counts as never saved, and the next save creates it anew.
   */
  async #fetchNewest(script = this.script): Promise<SavedScript> {
    try {
      return await fetchScript(script, this.#known, this.#owner);
    } catch (failure) {
      if (statusOf(failure) !== 404 || this.#restingState === "saved") throw failure;
      this.#know(unsavedScript(this.script.id));
      return this.#known;
    }
  }

  #know(known: SavedScript): void {
    this.#known = known;
    if (this.script === known.script) this.#rewordings = [];
    if (this.state !== "saving") this.state = this.#restingState;
    bestEffort(this.#keep());
  }
}

const withoutChat = (script: ScriptModel) => script.copyWith({ dialogHistory: [] });

const statusOf = (failure: unknown) => (failure instanceof ApiError ? (failure.status ?? 0) : 0);
