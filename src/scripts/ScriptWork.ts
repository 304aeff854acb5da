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
import { changePart, findPart, removeParts, type ScriptPart } from "./changePart";
import { RESTORABLE } from "./losses";
import { isSame } from "./merge";
import { type LastChange, mapSteps, type Step, undone } from "./LastChange";
import { ReplaceGate } from "./ReplaceGate";
import { type Rewording, rewordingsBetween, withAnswer, withTheirs } from "./rewordings";
import { type ScriptCopy, scriptCopies, type Sending } from "./scriptCopies";
import { fetchScript, sendScript } from "./sync/scriptServer";
import { Unfinished } from "./sync/Unfinished";

type SavingState = "saved" | "unsaved" | "saving" | "failed";

const MOST_TRIES = 8;

/** How long `catchUp` waits at most. */
const PATIENCE_MS = 1000;

/** Storing a long script takes a moment, which would hold up the typing. */
const KEEP_EVERY_MS = 500;

export interface Basis {
  /** The base for merging the assistant's answer. */
  script: ScriptModel;
  /** What undoing the next answer goes back to. */
  former: ScriptModel;
  steps: readonly Step[];
  /** The id of the episode that gets new scenes, or of the script that gets a new outline. */
  awaited?: string;
}

/**
 * One open script, shared by all pages in this tab that show it. Each change is soon stored on the phone, and
 * `save` sends it to the server.
 */
export class ScriptWork {
  /** Never altered: each change creates a new object. */
  script: ScriptModel;
  state: SavingState;
  problem = "";
  /** How many steps the last failed save had completed. */
  stepsDone = 0;
  /** How often `save` was called. Each time, the editor makes its changes final. */
  saveCount = 0;
  readonly gate = new ReplaceGate(() => this.script);
  /** The ids of parts that the person has added and can still discard. */
  readonly tentative = new Set<string>();
  lastChange: LastChange | undefined;
  /** What the assistant has written for each message since the last undoing. */
  readonly #steps = new Map<string, readonly Step[]>();

  readonly #owner: string | undefined;
  readonly #saves = new KeyedQueue();
  readonly #bases = new Set<Basis>();
  #known: SavedScript;
  #sending: Sending | undefined;
  #rewordings: readonly Rewording[];
  #isDeleted = false;
  #cancelRetry: (() => void) | undefined;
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

  get messages(): readonly ChatMessageModel[] {
    return this.script.dialogHistory;
  }

  /** Whether the server has the script, or the part `id` of it. */
  isOnServer(id = this.script.id): boolean {
    return this.#known.revision > 0 && findPart(this.#known.script, id) !== undefined;
  }

  /** Whether the last save had to leave out a removal, or something about a character. */
  isAheadOfServer(): boolean {
    return new ScriptLinks(this.script.id, this.#owner).isAhead;
  }

  /**
   * `edit` must find parts by their ids and not by their positions, since it is also applied to older
   * versions of the script.
   */
  change(edit: (script: ScriptModel) => ScriptModel): void {
    const { id, dialogHistory } = this.script;
    const edited = edit(this.script);
    if (edited === this.script) return;
    for (const basis of this.#bases) basis.former = edit(basis.former);
    this.#replace(edited.copyWith({ id, dialogHistory, updatedAt: new Date(now()) }));
  }

  say(message: ChatMessageModel): void {
    const isNew = this.messages.every(({ id }) => id !== message.id);
    const dialogHistory = isNew
      ? [...this.messages, message]
      : this.messages.map((each) => (each.id === message.id ? message : each));
    this.#replace(this.script.copyWith({ dialogHistory }));
  }

  /** Call `release` when the request has ended. */
  takeBasis(): Basis {
    const basis = { script: this.script, former: this.script, steps: [] };
    this.#bases.add(basis);
    return basis;
  }

  release(basis: Basis): void {
    this.#bases.delete(basis);
  }

  /** Merges an answer into the script. If more than `agreed` would be lost, asks the person first. */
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
      // Other requests that still wait must not take this answer for the person's own writing.
      for (const other of this.#bases) {
        if (other === basis) continue;
        other.script = withAnswer(basis.script, other.script, answered);
        other.former = withAnswer(basis.script, other.former, answered);
      }
      this.#reword(script);
      const last = basis.steps.at(-1);
      const isNext = last?.after === basis.former;
      const step = { before: isNext ? last.before : basis.former, after: script };
      basis.steps = [...basis.steps.slice(0, isNext ? -1 : undefined), step];
      basis.former = script;
    });
    return true;
  }

  /** To be called after the chat has told what the answers to a message have changed. */
  noteChange({ steps }: Basis, askedId: string): void {
    const { lastChange } = this;
    const earlier = lastChange?.askedId === askedId ? lastChange.steps : this.#steps.get(askedId);
    this.#offerBack(askedId, [...(earlier ?? []), ...steps]);
    this.#steps.set(askedId, this.lastChange!.steps);
  }

  /** Whether the assistant's latest change was made on this phone. */
  get madeLatestChange(): boolean {
    const latest = this.messages.findLast(({ metadata }) => metadata?.isChange);
    return !latest || latest.id === this.lastChange?.messageId;
  }

  /**
   * What the script becomes without the assistant's last change, or with it if that was undone. `again` is
   * that with the change reversed once more.
   */
  withoutLastChange(): ReturnType<typeof undone> {
    return undone(this.lastChange?.steps ?? [], this.script);
  }

  /** Undoes the assistant's last change, or redoes it. Returns false if there is nothing to change. */
  takeBack(said: ChatMessageModel, undoes: boolean): boolean {
    const { script, lastChange } = this;
    if (!lastChange || lastChange.isTakenBack === undoes) return false;
    const { result, again } = this.withoutLastChange();
    if (isSame(result.toMap(), script.toMap())) return false;
    const dialogHistory = [...script.dialogHistory, said];
    this.#reword(result.copyWith({ dialogHistory, updatedAt: new Date(now()) }));
    this.#steps.clear();
    const changes = lastChange.askedId ? lastChange.steps : lastChange.steps.slice(-1);
    const steps = [
      { before: script, after: again },
      { before: again, after: undone(changes, again).result },
    ];
    this.#offerBack("", steps, undoes);
    return true;
  }

  /**
   * Takes discarded words out of the assistant's last change if that has changed them. Otherwise, undoing it
   * could double a sentence.
   */
  dropTyped(id: string, field: string, typed: unknown, without: (text: unknown) => unknown): void {
    const { lastChange, script } = this;
    const textIn = (each: ScriptModel) => findPart(each, id)?.[field as keyof ScriptPart];
    if (!lastChange?.steps.some(({ before }) => textIn(before) === typed)) return;
    if (textIn(script) === typed) return;
    const steps = mapSteps(lastChange.steps, (each) =>
      changePart(each, id, { [field]: without(textIn(each)) }),
    );
    this.lastChange = { ...lastChange, steps };
  }

  #offerBack(askedId: string, steps: readonly Step[], isTakenBack = false): void {
    const told = this.messages.at(-1)!;
    // Other devices recognise by the mark that their own last change isn't the latest.
    this.say(told.copyWith({ metadata: { ...told.metadata, isChange: true } }));
    this.lastChange = {
      messageId: told.id,
      askedId,
      steps: mapSteps(steps, withoutChat),
      isTakenBack,
    };
  }

  /** Saves like `sync`, but first makes the changes final: the person can't discard them any more. */
  save(): Promise<boolean> {
    this.saveCount++;
    return this.sync();
  }

  keepOnPhone(): Promise<boolean> {
    return this.#keep().then(
      () => true,
      () => false,
    );
  }

  /**
   * Saves to the server, and tells whether that worked. If the network or the server has failed, saves again
   * once they are back.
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

  /** Loads and merges what other devices have saved. First repeats a save that got no clear answer. */
  refresh(): Promise<void> {
    return this.#inTurn(async () => {
      if (this.#sending)
        await this.#send().catch((failure) => {
          // After a clear refusal, there is nothing to repeat. The changes stay unsaved.
          if (this.#sending) throw failure;
        });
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

  /** To be called once for each `openScript`. */
  end(): void {
    this.#keepNow?.();
    this.#whenEnded(this.#keeps.run("", () => {}));
  }

  get #restingState(): SavingState {
    return this.#isDeleted || this.script === this.#known.script ? "saved" : "unsaved";
  }

  /** Leaves out `tentative` parts that haven't been sent yet, since some servers can't remove a saved part. */
  get #settled(): ScriptModel {
    const givenAway = [this.#known, ...this.#bases];
    const ids = [...this.tentative].filter(
      (id) => !givenAway.some(({ script }) => findPart(script, id)),
    );
    return ids.length > 0 ? removeParts(this.script, new Set(ids)) : this.script;
  }

  #inTurn<Result>(work: () => Promise<Result>): Promise<Result> {
    return this.#saves.run("", () => runInAction(work));
  }

  /** Words that another device writes at the same places will win over the new ones. */
  #reword(script: ScriptModel): void {
    this.#rewordings = [...this.#rewordings, ...rewordingsBetween(this.script, script)];
    this.#replace(script);
  }

  #replace(script: ScriptModel): void {
    this.script = script;
    if (this.state !== "saving") this.state = this.#restingState;
    this.#keepSoon();
  }

  /** Stores the script on the phone within `KEEP_EVERY_MS`, or at once if the app goes to the background. */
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
    // Never below zero, since browsers can take a very negative delay for a wait of days.
    const timer = setTimeout(keep, Math.max(0, this.#keptAt + KEEP_EVERY_MS - performance.now()));
  }

  /**
   * Writes the phone's copy. Calls that come while a write is waiting share that write, since it takes the
   * newest script.
   */
  #keep(): Promise<void> {
    this.#keptAt = performance.now();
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

  /** Takes over what another tab has stored, and keeps what was typed here since. */
  #takeFromTab(sent: ScriptCopy): void {
    const { script, known, rewordings = [], lastChange } = this.#seen;
    if (this.lastChange === sent.lastChange) this.lastChange = lastChange;
    this.#tellBases(sent.script, script);
    this.script = withTheirs(sent.script, this.script, script, this.#rewordings);
    this.#rewordings = [...new Set([...rewordings, ...this.#rewordings])];
    if (this.#known === sent.known && !this.#sending) this.#known = known;
    if (this.state !== "saving") this.state = this.#restingState;
  }

  async #saveAll(): Promise<void> {
    if (this.#isDeleted) return;
    // If an earlier save got no clear answer, sends the same again first.
    if (this.#sending) await this.#send();
    for (let tries = 0; tries < MOST_TRIES; tries++) {
      const isKnown = this.#known.revision > 0 && this.#restingState === "saved";
      if (isKnown || (await this.#send())) return;
    }
    throw new ApiError("剧本正在其他设备上更新，请稍后重试");
  }

  /** Sends the script. Returns false if it was saved or deleted elsewhere meanwhile. */
  async #send(): Promise<boolean> {
    session.insistOn(this.#owner, "请重新打开剧本");
    // First merges in what other tabs have stored. Otherwise a text that was deleted there would be saved.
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
      if (failure instanceof Unfinished && !failure.isUnclear) {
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
      this.#tellBases(this.#known.script, newest.script);
      this.script = withTheirs(this.#known.script, this.script, newest.script, this.#rewordings);
      this.#know(newest);
    });
  }

  #tellBases(known: ScriptModel, newest: ScriptModel): void {
    const mayHoldAnswer = new ScriptLinks(this.script.id, this.#owner).exist;
    for (const basis of this.#bases) {
      basis.script = withTheirs(known, basis.script, newest);
      const others = mayHoldAnswer ? withoutAnswer(basis, known, newest) : newest;
      basis.former = withTheirs(known, basis.former, others);
    }
  }

  /**
   * Ends a save of which only a part may have arrived. Merges what was `sent` with the server's version, so
   * that the next save sends the rest.
   */
  async #takeArrived(sent: ScriptModel): Promise<void> {
    const newest = await this.#fetchNewest(sent);
    runInAction(() => {
      this.#tellBases(this.#known.script, newest.script);
      const joined = withTheirs(this.#known.script, sent, newest.script, this.#rewordings);
      this.script = withTheirs(sent, this.script, joined, this.#rewordings);
      this.#sending = undefined;
      this.#know(newest);
    });
  }

  /**
   * Loads the server's version. If the script was deleted there but has unsaved changes here, the next save
   * creates it anew.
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

/** Leaves out the awaited answer, which some servers save before they send it. */
function withoutAnswer({ awaited }: Basis, known: ScriptModel, newest: ScriptModel): ScriptModel {
  if (awaited === newest.id) return known;
  const episode = known.episodes.find(({ id }) => id === awaited);
  return episode ? changePart(newest, episode.id, { scenes: episode.scenes }) : newest;
}

const withoutChat = (script: ScriptModel) => script.copyWith({ dialogHistory: [] });

const statusOf = (failure: unknown) => (failure instanceof ApiError ? (failure.status ?? 0) : 0);
