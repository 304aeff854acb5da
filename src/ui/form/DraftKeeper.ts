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

/** A post or an article that the user is writing. Implemented by the page's controller. */
export interface Writing {
  readonly scope: Scope;
  readonly written: DraftContent;
  /** Whether anything is written yet. */
  readonly isBegun: boolean;
  /** Why it can't be saved as a draft yet. A page that closes without a question saves it all the same. */
  readonly obstacle?: string | undefined;
  /** Resolves once all chosen files are part of `written`. */
  prepared(): Promise<void>;
  /**
   * Takes back a post that a failed attempt may have published. If that isn't certain, gives a message that
   * says so.
   */
  takeBack?(): Promise<string | undefined>;
}

/** Where the text lies among the drafts. Plain data, so that the page can keep it over a reload. */
export interface DraftPlace {
  /** The id of the writer, kept also after their login has expired. */
  readonly owner?: string | undefined;
  /** The draft that the user opened, with its content at that time. */
  readonly opened?: (SeenDraft & DraftContent) | undefined;
  /** The draft that the page stores by itself while the user types. */
  readonly held?: SeenDraft | undefined;
}

/** How a page is told which draft to open: by `draftId` from the list, or by `place` after a reload. */
export interface DraftVisit {
  readonly draftId?: string | undefined;
  readonly place?: DraftPlace;
}

const KEEP_AFTER_MS = 300;
const AGAIN = { title: "再次发布", text: "这篇草稿已发布，要再发布一次吗？" };

/** The drafts that each user has published from this device, by the id of their first version. */
const published = new OwnedList("published_drafts", (record) => ({
  origin: record.text("origin"),
}));

/** Fields that change when an upload is done, not when the user writes. */
const UPLOADED = new Set(["file_path", "is_network_url"]);

/**
 * Stores what the user writes as a draft from the first word on, since a phone may close the app at any time,
 * until it is published or given up. The draft that the user opened stays unchanged unless they save over it.
 */
export class DraftKeeper {
  /** The draft to begin with. */
  readonly found: Draft | undefined;
  /** Whether the draft no longer exists, because it was published or given up before a reload or a way back. */
  readonly isGone: boolean;
  readonly #writing: Writing;
  readonly #remember: (place: DraftPlace) => void;
  readonly #handingOver = new OneAtATime();
  readonly #turns = new KeyedQueue();
  /** Sent with every attempt to publish, so that the server publishes the post only once. */
  readonly #once = crypto.randomUUID();
  #place: DraftPlace;
  /** The content that the stored draft has, as JSON. */
  #kept: string | undefined;
  /**
   * The content when it was last opened, saved, published or given up. While nothing differs from it, there
   * is nothing to save.
   */
  #settled: string | undefined;

  /** `remember` keeps a place for the next reload, which passes it back in `visit`. */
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

  /** To be called when the page opens. */
  begin(): void {
    if (this.isGone) return;
    const { scope } = this.#writing;
    if (this.#place.held) this.#kept = this.#text;
    else if (this.#place.opened) this.settle();
    this.#remember(this.#place);
    // Stores the first words at once, since a reload finds later ones only by the id of this draft. Later
    // changes wait until typing pauses.
    const scheduler = (follow: () => void) =>
      this.#place.held ? setTimeout(follow, KEEP_AFTER_MS) : follow();
    scope.add(autorun(() => this.#follow(), { scheduler }));
    scope.add(appLifecycle.observe(() => this.#follow()));
    scope.add(() => {
      // A login or a link may close the page without a question.
      if (this.isBegun && this.#isChanged) void this.#store(() => this.hold());
    });
  }

  get isBegun(): boolean {
    return this.#writing.isBegun;
  }

  get obstacle(): string | undefined {
    return this.#writing.obstacle;
  }

  /** While the post is being published, nothing can be changed, and the page can't be left. */
  get isHandingOver(): boolean {
    return this.#handingOver.isBusy;
  }

  /** The drafts to delete once the post is published. */
  get drafts(): readonly SeenDraft[] {
    const { opened, held } = this.#place;
    return [opened, held].flatMap((draft) => (draft ? seenOf(draft) : []));
  }

  /** Stores the current content as a draft. */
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

  /** Saves the draft, and shows the result to the user. Gives true if that has worked. */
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

  /**
   * Takes back what a failed attempt may have published, and restores the drafts as they were. If the post
   * may still be published, the text stays a draft.
   */
  async giveUp(): Promise<true> {
    const doubt = await this.#writing.takeBack?.();
    this.settle();
    if (doubt) CustomSnackBar.showCenterToast(doubt);
    else await this.#turns.run("", () => this.#drop()).catch(() => {});
    return true;
  }

  /**
   * Publishes the post by calling `send`. Gives false if the user declines, or if an earlier tap is still
   * publishing.
   */
  async handOver(send: (once: Decision) => Promise<void>): Promise<boolean> {
    const decision = decideByTap(this.#once);
    const isDone = await this.#handingOver.run(async () => {
      await this.#writing.prepared();
      // Stored first, so that the text isn't lost if the app is closed during the upload.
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

  /** Marks the present content as saved. There is nothing to save until the user changes it. */
  settle(): void {
    this.#settled = this.#words;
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
   * Deletes the draft that the page has stored by itself. If that had replaced the opened draft, restores its
   * former content.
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

  /**
   * Notes where the draft lies now. Tells the page only when the id has changed, since a reload needs nothing
   * else.
   */
  #moveTo(place: DraftPlace): void {
    const isNew = place.held?.id !== this.#place.held?.id;
    this.#place = place;
    if (isNew) this.#remember(place);
  }

  get #text(): string {
    return JSON.stringify(this.#writing.written);
  }

  get #words(): string {
    return JSON.stringify(this.#writing.written, withoutAddresses);
  }

  get #isChanged(): boolean {
    return this.#words !== this.#settled;
  }
}

const seenOf = ({ id, origin, updated_at }: SeenDraft): SeenDraft => ({ id, origin, updated_at });

/** Whether the post was already published, perhaps in another tab. */
const isOut = ([draft]: readonly SeenDraft[]) =>
  published.read().some(({ origin }) => origin === draft?.origin);

const withoutAddresses = (key: string, value: unknown) => (UPLOADED.has(key) ? undefined : value);
