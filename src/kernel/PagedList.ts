import { makeAutoObservable, observableRef } from "mobx";

type Id = string | number;

export interface Page<Item> {
  items: readonly Item[];
  hasMore: boolean;
  /** For lists without an end: an item may come again after so many others. */
  repeatsAfter?: number;
}

/** For servers that tell how many items there are in all. */
export function pageOfTotal<Item>(
  items: readonly Item[],
  { page, size, total }: { page: number; size: number; total: number },
): Page<Item> {
  return { items, hasMore: page * size < total };
}

/** For servers that end with a short page. Needs all that came, before anything is left out. */
export function pageOfSize<Item>(items: readonly Item[], size: number): Page<Item> {
  return { items, hasMore: items.length >= size };
}

/** Pages count from 1. A failure rejects; it is never an empty page. */
type FetchPage<Item> = (page: number) => Promise<Page<Item>>;
type IdOf<Item> = (item: Item) => Id;
type Edit<Item> = (items: readonly Item[]) => readonly Item[];

/** "new" before the first request, "ready" after one that succeeded. */
export type PagedListState =
  | "new"
  | "refreshing"
  | "loadingMore"
  | "ready"
  | "refreshFailed"
  | "loadMoreFailed";

/** How far down something that is pointed at is looked for. */
export const MOST_PAGES_SOUGHT = 10;

/** Pages in a row without anything new, after which the list counts as finished. */
const MAX_BARREN_PAGES = 5;

/** Scrolled further than this, in pixels, a list is being read. */
const READING_FROM = 8;

/**
 * A list that arrives page by page. The newest request wins, no id shows twice unless a page allows it,
 * and a failure leaves what is shown. Requests never reject: `hasFailed` and `error` tell how they went.
 *
 *     readonly posts = new PagedList<Post>((page) => fetchTagPosts(this.tagId, page));
 */
export class PagedList<Item> {
  items: readonly Item[] = [];
  state: PagedListState = "new";
  /** Why the last request failed; stays while another one is under way. */
  error: unknown = undefined;

  /** Whether the server has further items, as far as anybody knows. */
  hasMore = true;

  private lastPage = 0;
  #scrollTop = 0;
  #keepsPlace = false;
  /** What has come or gone since waits until nobody reads further down. */
  #isBehind = false;
  #generation = 0;
  #running = Promise.resolve();
  readonly #fetchPage: FetchPage<Item>;
  readonly #idOf: IdOf<Item>;

  /** Local changes since the running request began: a refreshed page may be older than they are. */
  #edits: Edit<Item>[] = [];
  #removed: Id[] = [];
  /** How many of the removals came before the last page was asked for. */
  #removalsCovered = 0;

  /** Items go by their `id`, unless `idOf` names another. */
  constructor(
    fetchPage: FetchPage<Item>,
    ...[idOf]: Item extends { id: Id } ? [idOf?: IdOf<Item>] : [idOf: IdOf<Item>]
  ) {
    this.#fetchPage = fetchPage;
    this.#idOf = idOf ?? ((item) => (item as { id: Id }).id);
    makeAutoObservable(this, { items: observableRef, error: observableRef });
  }

  /** The first items are on their way, with nothing to show meanwhile. */
  get isLoading(): boolean {
    return this.isBusy && this.items.length === 0;
  }

  get isLoadingMore(): boolean {
    return this.state === "loadingMore";
  }

  /** The server has answered, and there is nothing. */
  get isEmpty(): boolean {
    return this.hasEnded && this.items.length === 0;
  }

  /** Everything that the server has is here. */
  get hasEnded(): boolean {
    return !this.hasMore;
  }

  get hasFailed(): boolean {
    return this.state === "refreshFailed" || this.state === "loadMoreFailed";
  }

  /**
   * Whether to fetch the next page unasked, because the end is in sight. Not after a failed page,
   * or a phone without network would ask for ever: there a tap or a new scroll calls `loadMore`.
   */
  get canLoadMore(): boolean {
    const isSettled = this.state === "ready" || this.state === "refreshFailed";
    return isSettled && this.lastPage > 0 && this.hasMore;
  }

  /** Fetches the first page anew. What is shown stays until the answer. */
  refresh(): Promise<void> {
    this.#keepsPlace = false;
    return this.start("refreshing", 1);
  }

  /**
   * The same for whoever comes back to the list: they find it as long as they left it. While somebody reads
   * further down, nothing moves there.
   */
  catchUp(): Promise<void> {
    this.#keepsPlace = this.lastPage > 0;
    return this.start("refreshing", 1);
  }

  /** The view tells how far it is scrolled. */
  moveTo(scrollTop: number): void {
    this.#scrollTop = scrollTop;
    if (this.#isBehind && !this.#isBeingRead) void this.catchUp();
  }

  /** For a new filter or search: empties the list at once, then fetches. */
  restart(): Promise<void> {
    this.clear();
    return this.refresh();
  }

  /** Fetches the next page, or the one that failed. Joins a request that is under way. */
  loadMore(): Promise<void> {
    if (this.isBusy) return this.#running;
    if (this.lastPage === 0) return this.refresh();
    if (!this.hasMore) return Promise.resolve();

    return this.start("loadingMore", this.nextPage());
  }

  /** Fetches on until the item that is meant is there, as long as somebody waits for it. */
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

  /** Empties the list, and ignores answers still to come. */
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

  /** Shows items kept from an earlier visit, until the first page replaces them. */
  preview(items: readonly Item[]): void {
    if (this.lastPage === 0) this.items = items;
  }

  /** Puts an item in, at the top unless told otherwise. One with the same id gives way. */
  insert(item: Item, index = 0): void {
    this.edit((items) => this.without(items, this.#idOf(item)).toSpliced(index, 0, item));
  }

  /** Replaces an item with a changed copy. Observable items can be changed directly instead. */
  update(id: Id, change: (item: Item) => Item): void {
    this.edit((items) => items.map((item) => (this.#idOf(item) === id ? change(item) : item)));
  }

  remove(id: Id): void {
    this.edit((items) => this.without(items, id));
    this.#removed.push(id);
  }

  /** Removals move the server's later items forward, onto pages that are already here: those come again. */
  private nextPage(): number {
    const removals = this.#removed.length - this.#removalsCovered;
    const pageSize = (this.items.length + removals) / this.lastPage;
    const pagesAgain = removals && Math.ceil(removals / pageSize);
    return this.lastPage + 1 - pagesAgain;
  }

  /** Whether somebody has scrolled down into it. */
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

  /** A request that was overtaken ends with the one that overtook it. */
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

  /** Stays busy after a page without anything new, if there are more. */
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

  /** The list with a first page in the place of its former one; none where nothing joins on to it. */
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

  /** The items that were neither removed here nor shown, or not among the last `repeatsAfter`. */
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
