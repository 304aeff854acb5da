import { makeAutoObservable, observableRef } from "mobx";

type Id = string | number;

export interface Page<Item> {
  items: readonly Item[];
  hasMore: boolean;
  /** For endless lists: an item may show again once this many others have followed it. */
  repeatsAfter?: number;
}

/** For servers that tell the total number of items. */
export function pageOfTotal<Item>(
  items: readonly Item[],
  { page, size, total }: { page: number; size: number; total: number },
): Page<Item> {
  return { items, hasMore: page * size < total };
}

/** For servers that mark the end only by a page that isn't full. Call it before filtering any items out. */
export function pageOfSize<Item>(items: readonly Item[], size: number): Page<Item> {
  return { items, hasMore: items.length >= size };
}

/** Pages count from 1. Rejects on a failure, since an empty page would mean the end of the list. */
type FetchPage<Item> = (page: number) => Promise<Page<Item>>;
type IdOf<Item> = (item: Item) => Id;
type Edit<Item> = (items: readonly Item[]) => readonly Item[];

/** "new" means that nothing was requested yet, "ready" that the last request succeeded. */
export type PagedListState =
  | "new"
  | "refreshing"
  | "loadingMore"
  | "ready"
  | "refreshFailed"
  | "loadMoreFailed";

/** How many pages `seek` searches at most. */
export const MOST_PAGES_SOUGHT = 10;

/** After this many pages in a row without a new item, the list counts as complete. */
const MAX_BARREN_PAGES = 5;

/** A list that is scrolled down by more than this many pixels is being read. */
const READING_FROM = 8;

/**
 * A list that is loaded page by page. A newer request replaces a running one, no id shows twice unless a page
 * allows it, and a failure leaves the shown items. Requests never reject: see `hasFailed` and `error`.
 *
 *     readonly posts = new PagedList<Post>((page) => fetchTagPosts(this.tagId, page));
 */
export class PagedList<Item> {
  items: readonly Item[] = [];
  state: PagedListState = "new";
  /** Why the last request failed. Stays until another one succeeds. */
  error: unknown = undefined;

  /** Whether the server has further items. True until an answer says otherwise. */
  hasMore = true;

  private lastPage = 0;
  #scrollTop = 0;
  #keepsPlace = false;
  /** Whether new items are held back because the user was reading further down when they were loaded. */
  #isBehind = false;
  #generation = 0;
  #running = Promise.resolve();
  readonly #fetchPage: FetchPage<Item>;
  readonly #idOf: IdOf<Item>;

  /**
   * Local changes since the running refresh began. They are repeated on its answer, which may not have them
   * yet.
   */
  #edits: Edit<Item>[] = [];
  #removed: Id[] = [];
  /** How many of the removals were made before the last page was requested. */
  #removalsCovered = 0;

  /** Items are told apart by their `id`, or by what `idOf` gives. */
  constructor(
    fetchPage: FetchPage<Item>,
    ...[idOf]: Item extends { id: Id } ? [idOf?: IdOf<Item>] : [idOf: IdOf<Item>]
  ) {
    this.#fetchPage = fetchPage;
    this.#idOf = idOf ?? ((item) => (item as { id: Id }).id);
    makeAutoObservable(this, { items: observableRef, error: observableRef });
  }

  /** The first items are being loaded, and there are none to show meanwhile. */
  get isLoading(): boolean {
    return this.isBusy && this.items.length === 0;
  }

  get isLoadingMore(): boolean {
    return this.state === "loadingMore";
  }

  /** The server has answered that there are no items. */
  get isEmpty(): boolean {
    return this.hasEnded && this.items.length === 0;
  }

  /** All items of the server are loaded. */
  get hasEnded(): boolean {
    return !this.hasMore;
  }

  get hasFailed(): boolean {
    return this.state === "refreshFailed" || this.state === "loadMoreFailed";
  }

  /**
   * Whether to load the next page automatically when the end of the list is near. Not after a failure, since
   * a phone without network would then retry forever: a tap or a further scroll calls `loadMore`.
   */
  get canLoadMore(): boolean {
    const isSettled = this.state === "ready" || this.state === "refreshFailed";
    return isSettled && this.lastPage > 0 && this.hasMore;
  }

  /** Loads the first page again. The shown items stay until the answer. */
  refresh(): Promise<void> {
    this.#keepsPlace = false;
    return this.start("refreshing", 1);
  }

  /**
   * Loads the first page again for a user who returns to the list, and keeps the later pages. While the user
   * is scrolled down, no item moves.
   */
  catchUp(): Promise<void> {
    this.#keepsPlace = this.lastPage > 0;
    return this.start("refreshing", 1);
  }

  /** To be called by the view on every scroll. Shows the items held back once the list is at its top again. */
  moveTo(scrollTop: number): void {
    this.#scrollTop = scrollTop;
    if (this.#isBehind && !this.#isBeingRead) void this.catchUp();
  }

  /** Empties the list at once and loads it anew, for another filter or search. */
  restart(): Promise<void> {
    this.clear();
    return this.refresh();
  }

  /** Loads the next page, or the one that failed. If a request is running, waits for that instead. */
  loadMore(): Promise<void> {
    if (this.isBusy) return this.#running;
    if (this.lastPage === 0) return this.refresh();
    if (!this.hasMore) return Promise.resolve();

    return this.start("loadingMore", this.nextPage());
  }

  /**
   * Loads further pages until the item is found. Stops at `MOST_PAGES_SOUGHT` pages or when `signal` aborts.
   */
  async seek(isMeant: (item: Item) => boolean, signal: AbortSignal): Promise<Item | undefined> {
    for (let page = 1; page < MOST_PAGES_SOUGHT && !this.items.some(isMeant); page++) {
      if (signal.aborted || this.hasFailed || !this.hasMore) break;
      await this.loadMore();
    }
    return this.items.find(isMeant);
  }

  /** Repeats the request that failed. */
  retry(): Promise<void> {
    return this.state === "refreshFailed" ? this.start("refreshing", 1) : this.loadMore();
  }

  /** Empties the list, and ignores the answers of running requests. */
  clear(): void {
    this.#generation++;
    this.#running = Promise.resolve();
    this.items = [];
    this.state = "new";
    this.error = undefined;
    this.hasMore = true;
    this.lastPage = 0;
    this.#removed = [];
    this.#removalsCovered = 0;
    this.#isBehind = false;
  }

  /** Shows items saved on an earlier visit, until the first page replaces them. */
  preview(items: readonly Item[]): void {
    if (this.lastPage === 0) this.items = items;
  }

  /** Inserts an item, at the top by default. An item with the same id is replaced. */
  insert(item: Item, index = 0): void {
    this.edit((items) => this.without(items, this.#idOf(item)).toSpliced(index, 0, item));
  }

  /** Replaces an item with a changed copy. Not needed for observable items, which can be changed directly. */
  update(id: Id, change: (item: Item) => Item): void {
    this.edit((items) => items.map((item) => (this.#idOf(item) === id ? change(item) : item)));
  }

  remove(id: Id): void {
    this.edit((items) => this.without(items, id));
    this.#removed.push(id);
  }

  /**
   * The next page to request. After removals, the server's later items have moved up into pages that are
   * already loaded, so those pages are loaded again.
   */
  private nextPage(): number {
    const removals = this.#removed.length - this.#removalsCovered;
    const pageSize = (this.items.length + removals) / this.lastPage;
    const pagesAgain = removals && Math.ceil(removals / pageSize);
    return this.lastPage + 1 - pagesAgain;
  }

  /** Whether the user has scrolled down into the list. */
  get #isBeingRead(): boolean {
    return this.#scrollTop > READING_FROM;
  }

  private get isBusy(): boolean {
    return this.state === "refreshing" || this.state === "loadingMore";
  }

  private start(state: "refreshing" | "loadingMore", page: number): Promise<void> {
    this.state = state;
    this.#edits = [];
    this.#running = this.load(page, ++this.#generation);
    return this.#running;
  }

  /** Resolves together with the newer request if one has replaced this. */
  private async load(firstPage: number, generation: number): Promise<void> {
    try {
      for (let page = firstPage; page < firstPage + MAX_BARREN_PAGES; page++) {
        const removalsBefore = this.#removed.length;
        const answer = await this.#fetchPage(page);
        if (generation !== this.#generation) return this.#running;
        this.take(answer, page, removalsBefore);
        if (!this.isBusy) return;
      }
      this.finish();
    } catch (error) {
      if (generation !== this.#generation) return this.#running;
      this.fail(error);
    }
  }

  /**
   * Adds a page to the list. If it had nothing new and more pages follow, the list stays busy and `load` goes
   * on.
   */
  private take(
    { items, hasMore, repeatsAfter }: Page<Item>,
    page: number,
    removalsBefore: number,
  ): void {
    const isFirst = this.state === "refreshing";
    const renewed = isFirst && this.#keepsPlace && this.renewedBy(items, hasMore);
    if (renewed) return this.renew(renewed);
    if (isFirst) this.#removed = this.#removed.slice(removalsBefore);
    const shown = isFirst ? [] : this.items;
    const news = this.newAmong(items, shown, repeatsAfter);

    this.error = undefined;
    this.items = isFirst
      ? this.#edits.reduce((list, edit) => edit(list), news)
      : [...shown, ...news];
    this.#removalsCovered = isFirst ? 0 : removalsBefore;
    this.lastPage = page;
    this.hasMore = hasMore;
    this.#isBehind = false;
    this.state = hasMore && news.length === 0 ? "loadingMore" : "ready";
  }

  /**
   * Joins a fresh first page to the later items of the list. Gives undefined if the fresh page doesn't reach
   * the known items, or is the only page: it then replaces the whole list.
   */
  private renewedBy(items: readonly Item[], hasMore: boolean): readonly Item[] | undefined {
    const first = new Map(items.map((item) => [this.#idOf(item), item]));
    if (this.#isBeingRead) return this.items.map((item) => first.get(this.#idOf(item)) ?? item);

    const lastId = [...first.keys()].at(-1);
    const end = this.items.findIndex((item) => this.#idOf(item) === lastId);
    if (end < 0 || !hasMore) return undefined;
    const later = this.items.slice(end + 1).filter((item) => !first.has(this.#idOf(item)));
    return [...first.values(), ...later];
  }

  private renew(items: readonly Item[]): void {
    this.items = this.#edits.reduce((list, edit) => edit(list), items);
    this.#isBehind = this.#isBeingRead;
    this.error = undefined;
    this.state = "ready";
  }

  private finish(): void {
    this.hasMore = false;
    this.state = "ready";
  }

  private fail(error: unknown): void {
    this.error = error;
    this.state = this.state === "refreshing" ? "refreshFailed" : "loadMoreFailed";
  }

  private edit(change: Edit<Item>): void {
    this.items = change(this.items);
    if (this.state === "refreshing") this.#edits.push(change);
  }

  private without(items: readonly Item[], id: Id): readonly Item[] {
    return items.filter((item) => this.#idOf(item) !== id);
  }

  /** Leaves out items that were removed here, and those already among the last `repeatsAfter` items. */
  private newAmong(
    items: readonly Item[],
    shown: readonly Item[],
    repeatsAfter = Infinity,
  ): readonly Item[] {
    const places = new Map(shown.map((item, place) => [this.#idOf(item), place]));
    let end = shown.length;
    return items.filter((item) => {
      const id = this.#idOf(item);
      const othersSince = end - 1 - (places.get(id) ?? -Infinity);
      if (othersSince < repeatsAfter || this.#removed.includes(id)) return false;
      places.set(id, end++);
      return true;
    });
  }
}
