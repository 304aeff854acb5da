import { autorun } from "mobx";
import { messageOf } from "../../api/ApiError";
import { session } from "../../api/Session";
import { bestEffort } from "../../kernel/bestEffort";
import type { Decision } from "../../kernel/Decision";
import { KeyedQueue } from "../../kernel/KeyedQueue";
import { OneAtATime } from "../../kernel/OneAtATime";
import type { Scope } from "../../kernel/Scope";
import { appLifecycle } from "../../platform/appLifecycle";
import { type Draft, type DraftContent, postDrafts, type SeenDraft } from "../../saved/postDrafts";
import { OwnedList } from "../../saved/OwnedList";
import { decide, decideByTap } from "../decide";
import { CustomSnackBar } from "../CustomSnackBar";

/** A post or an article that the user is writing. */
export interface Writing {
  readonly scope: Scope;
  readonly written: DraftContent;
  readonly isBegun: boolean;
  /** Why the user can't save the text as a draft yet, as a message for them. */
  readonly obstacle?: string | undefined;
  /** Resolves once every chosen file is part of `written` or has failed. */
  prepared(): Promise<void>;
  /** Gives a warning for the user if a post that this visit to the page has sent may still be public. */
  takeBack?(): Promise<string | undefined>;
}

/** Plain data, so that the page can keep it over a reload. */
export interface DraftPlace {
  /** The id of the writer, kept also after their login has expired. */
  readonly owner?: string | undefined;
  /** The draft that the user opened or last saved, with its content at that time. */
  readonly opened?: (SeenDraft & DraftContent) | undefined;
  /** The draft that the page stores by itself. */
  readonly held?: SeenDraft | undefined;
}

export interface DraftVisit {
  readonly draftId?: string | undefined;
  readonly place?: DraftPlace;
}

const KEEP_AFTER_MS = 300;
const AGAIN = { title: "再次发布", text: "这篇草稿已发布，要再发布一次吗？" };

/** The drafts that each user has handed over for publishing, by the id of their first version. */
const published = new OwnedList("published_drafts", (record) => ({
  origin: record.text("origin"),
}));

/** Stores a text as a draft while the user writes it, since a phone may close the app at any time. */
export class DraftKeeper {
  readonly found: Draft | undefined;
  /** True for instance if the draft was published before the page was reloaded. */
  readonly isGone: boolean;
  readonly #writing: Writing;
  readonly #remember: (place: DraftPlace) => void;
  readonly #handingOver = new OneAtATime();
  readonly #turns = new KeyedQueue();
  /** Given to `send` at every attempt to publish, so that a repeated one can be recognised. */
  readonly #once = crypto.randomUUID();
  #place: DraftPlace;
  /** The content of the draft that the page has stored by itself, as JSON. */
  #kept: string | undefined;
  /** The content that needs no saving, for instance since it was just opened or saved. */
  #settled: string | undefined;

  /** `remember` must store the place of the draft. After a reload, the page passes it back in `visit`. */
  constructor(writing: Writing, visit: DraftVisit, remember: (place: DraftPlace) => void) {
    const { draftId, place = {} } = visit;
    const owner = session.currentUser?.id ?? place.owner;
    const id = place.held?.id ?? place.opened?.id ?? draftId;
    this.found = postDrafts.find(id, owner);
    this.isGone = id !== undefined && !this.found;
    const held = place.held && this.found && seenOf(this.found);
    this.#place = held ? { ...place, held } : { owner, opened: this.found };
    this.#writing = writing;
    this.#remember = remember;
  }

  begin(): void {
    if (this.isGone) return;
    const { scope } = this.#writing;
    if (this.#place.held) this.#kept = this.#text;
    else if (this.#place.opened) this.settle();
    this.#remember(this.#place);
    // While no draft is held, stores a change at once, so that a reload finds it. Later changes wait for
    // `KEEP_AFTER_MS`, and are stored together.
    const scheduler = (follow: () => void) =>
      this.#place.held ? setTimeout(follow, KEEP_AFTER_MS) : follow();
    scope.add(autorun(() => this.#follow(), { scheduler }));
    scope.add(appLifecycle.observe(() => this.#follow()));
    scope.add(() => {
      // Stores the text if the page closes without a question, as for a sign-out.
      if (this.isBegun && this.#isChanged) void this.#store(() => this.hold());
    });
  }

  get isBegun(): boolean {
    return this.#writing.isBegun;
  }

  get obstacle(): string | undefined {
    return this.#writing.obstacle;
  }

  get isHandingOver(): boolean {
    return this.#handingOver.isBusy;
  }

  get drafts(): readonly SeenDraft[] {
    const { opened, held } = this.#place;
    return [opened, held].flatMap((draft) => (draft ? seenOf(draft) : []));
  }

  hold(): Promise<void> {
    return this.#turns.run("", async () => {
      const text = this.#text;
      const { held, opened, owner = session.currentUser?.id } = this.#place;
      if (text === this.#kept || !(held || this.#isChanged)) return;
      if (!this.isBegun) return this.#drop();
      const former = held ?? opened;
      const { written } = this.#writing;
      const kept = await postDrafts.hold(written, former ? [former] : [], owner);
      this.#kept = text;
      this.#moveTo({ owner, opened, held: kept });
    });
  }

  /** Also tells the user whether saving worked. */
  save(): Promise<boolean> {
    return this.#store(() =>
      this.#turns.run("", async () => {
        const { owner } = this.#place;
        const { written } = this.#writing;
        const saved = await postDrafts.save(written, this.drafts, owner);
        this.settle();
        this.#moveTo({ owner, opened: { ...written, ...saved } });
      }),
    );
  }

  /** Discards the user's changes, unless `takeBack` gives a warning. */
  async giveUp(): Promise<true> {
    const doubt = await this.#writing.takeBack?.();
    this.settle();
    if (doubt) CustomSnackBar.showCenterToast(doubt);
    else await this.#turns.run("", () => this.#drop()).catch(() => {});
    return true;
  }

  /** Gives false if `send` wasn't called, for instance because the user declined. */
  async handOver(send: (once: Decision) => Promise<void>): Promise<boolean> {
    const decision = decideByTap(this.#once);
    const isDone = await this.#handingOver.run(async () => {
      await this.#writing.prepared();
      // Stored first, so that the text isn't lost if the app is closed during `send`.
      await this.hold().catch(() => {});
      const { drafts } = this;
      const once = isOut(drafts) ? await decide(AGAIN, this.#once) : decision;
      if (!once) return false;
      await send(once);
      await published.change((all) => [...all, ...drafts]).catch(() => {});
      this.settle();
      this.#place = { owner: this.#place.owner };
      return true;
    });
    return isDone ?? false;
  }

  settle(): void {
    this.#settled = this.#text;
  }

  #follow(): void {
    // Read `#text` before any condition, or the autorun wouldn't run again when it changes.
    const isKept = this.#text === this.#kept;
    if (!isKept && !this.isHandingOver) bestEffort(this.hold());
  }

  async #store(store: () => Promise<void>): Promise<boolean> {
    try {
      await this.#writing.prepared();
      const doubt = await this.#writing.takeBack?.();
      await store();
      CustomSnackBar.showCenterToast(doubt ?? "已保存到草稿箱");
      return true;
    } catch (error) {
      CustomSnackBar.showCenterToast(`保存草稿失败：${messageOf(error)}`);
      return false;
    }
  }

  /**
   * Deletes the draft that was stored automatically. If it had overwritten the draft that the user opened,
   * restores the old content.
   */
  async #drop(): Promise<void> {
    const { held, opened, owner } = this.#place;
    if (!held) return;
    this.#kept = undefined;
    if (held.id !== opened?.id) {
      await postDrafts.letGo([held], owner);
      return this.#moveTo({ owner, opened });
    }
    const restored = await postDrafts.hold(opened, [held], owner);
    this.#moveTo({ owner, opened: { ...opened, ...restored } });
  }

  #moveTo(place: DraftPlace): void {
    const isNew = place.held?.id !== this.#place.held?.id;
    this.#place = place;
    if (isNew) this.#remember(place);
  }

  get #text(): string {
    return JSON.stringify(this.#writing.written);
  }

  get #isChanged(): boolean {
    return this.#text !== this.#settled;
  }
}

const seenOf = ({ id, origin, updated_at }: SeenDraft): SeenDraft => ({ id, origin, updated_at });

const isOut = ([draft]: readonly SeenDraft[]) =>
  published.read().some(({ origin }) => origin === draft?.origin);
