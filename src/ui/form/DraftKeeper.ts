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

/** A post or an article that somebody is writing, as its page's controller has it. */
export interface Writing {
  readonly scope: Scope;
  readonly written: DraftContent;
  /** Whether there is anything yet. */
  readonly isBegun: boolean;
  /** Why it makes no draft yet. A page that closes without a question saves it all the same. */
  readonly obstacle?: string | undefined;
  /** Resolves once all that was chosen belongs to what is written. */
  prepared(): Promise<void>;
  /** Takes back what a failed try may have published. Gives what to say if it may still be there. */
  takeBack?(): Promise<string | undefined>;
}

/** Where a piece of writing lies among the drafts. Plain data: a reload goes on with it. */
export interface DraftPlace {
  /** Its writer, also after their login ran out. */
  readonly owner?: string | undefined;
  /** The draft that it began with, as it was then. */
  readonly opened?: (SeenDraft & DraftContent) | undefined;
  /** What the page keeps by itself. */
  readonly held?: SeenDraft | undefined;
}

/** How a page is told of a draft: by its card, or after a reload. */
export interface DraftVisit {
  readonly draftId?: string | undefined;
  readonly place?: DraftPlace;
}

const KEEP_AFTER_MS = 300;
const AGAIN = { title: "再次发布", text: "这篇草稿已发布，要再发布一次吗？" };

/** What each person has published from this device, by its first draft. */
const published = new OwnedList("published_drafts", (record) => ({
  origin: record.text("origin"),
}));

/** What uploads change, and no writer. */
const UPLOADED = new Set(["file_path", "is_network_url"]);

/**
 * The life of something written. It lies among the drafts from the first word on, since a phone may end the
 * app at any time, until its writer publishes it or gives it up. The draft that it began with stays as it was
 * unless they save over it.
 */
export class DraftKeeper {
  /** What the page begins with. */
  readonly found: Draft | undefined;
  /** It was published or given up, and a reload or the way back leads here again. */
  readonly isGone: boolean;
  readonly #writing: Writing;
  readonly #remember: (place: DraftPlace) => void;
  readonly #handingOver = new OneAtATime();
  readonly #turns = new KeyedQueue();
  /** A second tap on publish, after a failure, means the same work. */
  readonly #once = crypto.randomUUID();
  #place: DraftPlace;
  /** As the drafts have it. */
  #kept: string | undefined;
  /**
   * What was written when it was last opened, saved, published or given up. As long as nothing differs from
   * that, there is nothing to save.
   */
  #settled: string | undefined;

  /** `remember` has a reload open the page with that place. */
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
    // The first words at once: a reload finds the later ones by where those lie.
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

  /** Nothing can be changed meanwhile, and nobody may leave. */
  get isHandingOver(): boolean {
    return this.#handingOver.isBusy;
  }

  /** All that go once the post is out. */
  get drafts(): readonly SeenDraft[] {
    const { opened, held } = this.#place;
    return [opened, held].flatMap((draft) => (draft ? seenOf(draft) : []));
  }

  /** Brings the drafts up to date with what is written. */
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

  /** Tells whether it is saved; if not, it has said why. */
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
   * Takes back what a failed try may have published, and leaves the drafts as they were before. If the post
   * may still be out, what was written stays a draft.
   */
  async giveUp(): Promise<true> {
    const doubt = await this.#writing.takeBack?.();
    this.settle();
    if (doubt) CustomSnackBar.showCenterToast(doubt);
    else await this.#turns.run("", () => this.#drop()).catch(() => {});
    return true;
  }

  /** Has `send` give the work to whoever goes on with it. Tells whether it did, and not a tap before. */
  async handOver(send: (once: Decision) => Promise<void>): Promise<boolean> {
    const decision = decideByTap(this.#once);
    const isDone = await this.#handingOver.run(async () => {
      await this.#writing.prepared();
      // Should the app end meanwhile, it is a draft.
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

  /** There is nothing to save any more, unless the person writes on. */
  settle(): void {
    this.#settled = this.#words;
  }

  #follow(): void {
    // Read first, as the autorun notices what was read.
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
   * Deletes the draft that the page has kept by itself. If that has taken the place of the one it began with,
   * puts the former content back instead.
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
   * Notes where the draft lies now. The page has to remember that only when the id is another one, since a
   * reload looks for nothing else.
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

/** Another tab may have published the work. */
const isOut = ([draft]: readonly SeenDraft[]) =>
  published.read().some(({ origin }) => origin === draft?.origin);

const withoutAddresses = (key: string, value: unknown) => (UPLOADED.has(key) ? undefined : value);
