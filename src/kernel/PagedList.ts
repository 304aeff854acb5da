import { makeAutoObservable, observableRef } from "mobx";

type Id = string | number;

export interface Page<Item> {
  items: readonly Item[];
  hasMore: boolean;
  /** For endless lists: an item may show again once this many others have followed it. */
  repeatsAfter?: number;
}

/** Without a `total`, a full page means that there may be more. */
export function pageOfTotal<Item>(
  items: readonly Item[],
  { page, size, total }: { page: number; size: number; total: number | undefined },
): Page<Item> {
  return total ? { items, hasMore: page * size < total } : pageOfSize(items, size);
}

/**
 * For servers that don't tell whether there are more items: a page that isn't full is the last. Call
 * `pageOfSize` before filtering any items out.
 */
export function pageOfSize<Item>(items: readonly Item[], size: number): Page<Item> {
  return { items, hasMore: items.length >= size };
}

/** Pages count from 1. Rejects on a failure. */
type FetchPage<Item> = (page: number) => Promise<Page<Item>>;
type IdOf<Item> = (item: Item) => Id;
type Edit<Item> = (items: readonly Item[]) => readonly Item[];

/**
 * "new" means that nothing was requested yet or the list was cleared, and "ready" that the last request
 * succeeded.
 */
type PagedListState =
  | "new"
  | "refreshing"
  | "loadingMore"
  | "ready"
  | "refreshFailed"
  | "loadMoreFailed";

export const MOST_PAGES_SOUGHT = 10;

/** After this many pages in a row without a new item, the list counts as complete. */
const MAX_BARREN_PAGES = 5;

/** A list that is scrolled down by more than this many pixels is being read. */
const READING_FROM = 8;

/**
 * `refresh` and `loadMore` never reject: see `hasFailed` and `error`.
 *
 *     readonly records = new PagedList<LotteryRecord>((page) => getLotteryRecords(page, SIZE));
 */
export class PagedList<Item> {
  items: readonly Item[] = [];
  state: PagedListState = "new";
  /** Stays until a request succeeds or the list is cleared. */
  error: unknown = undefined;

  /** Whether there may be further pages. Also true before the first answer. */
  hasMore = true;

  private lastPage = 0;
  #scrollTop = 0;
  #keepsPlace = false;
  /** Whether newer items may have been left out, since the user had scrolled down. */
  #isBehind = false;
  #generation = 0;
  #running = Promise.resolve();
  readonly #fetchPage: FetchPage<Item>;
  readonly #idOf: IdOf<Item>;

  /** Changes made while a refresh is running. They are made again to its answer, which may be older. */
  #edits: Edit<Item>[] = [];
  #removed: Id[] = [];
  /** How many of the `#removed` items were removed before the last page was requested. */
  #removalsCovered = 0;

  constructor(
    fetchPage: FetchPage<Item>,
    ...[idOf]: Item extends { id: Id } ? [idOf?: IdOf<Item>] : [idOf: IdOf<Item>]
  ) {
    this.#fetchPage = fetchPage;
    this.#idOf = idOf ?? ((item) => (item as { id: Id }).id);
    makeAutoObservable(this, { items: observableRef, error: observableRef });
  }

  get isLoading(): boolean {
    return this.isBusy && this.items.length === 0;
  }

  get isLoadingMore(): boolean {
    return this.state === "loadingMore";
  }

  get isEmpty(): boolean {
    return this.hasEnded && this.items.length === 0;
  }

  get hasEnded(): boolean {
    return !this.hasMore;
  }

  get hasFailed(): boolean {
    return this.state === "refreshFailed" || this.state === "loadMoreFailed";
  }

  /** False after `loadMore` has failed, since a phone without network would otherwise retry forever. */
  get canLoadMore(): boolean {
    const isSettled = this.state === "ready" || this.state === "refreshFailed";
    return isSettled && this.lastPage > 0 && this.hasMore;
  }

  /** Loads the first page. The shown items stay until the answer. */
  refresh(): Promise<void> {
    this.#keepsPlace = false;
    return this.start("refreshing", 1);
  }

  /** Loads the first page, but keeps the user's place in the list. */
  catchUp(): Promise<void> {
    this.#keepsPlace = this.lastPage > 0;
    return this.start("refreshing", 1);
  }

  /**
   * To be called by the view on every scroll. At the top of the list, loads the new items that `catchUp` may
   * have left out.
   */
  moveTo(scrollTop: number): void {
    this.#scrollTop = scrollTop;
    if (this.#isBehind && !this.#isBeingRead) void this.catchUp();
  }

  restart(): Promise<void> {
    this.clear();
    return this.refresh();
  }

  /** If a request is running, waits for that and loads nothing more. */
  loadMore(): Promise<void> {
    if (this.isBusy) return this.#running;
    if (this.lastPage === 0) return this.refresh();
    if (!this.hasMore) return Promise.resolve();

    return this.start("loadingMore", this.nextPage());
  }

  async seek(isMeant: (item: Item) => boolean, signal: AbortSignal): Promise<Item | undefined> {
    for (let page = 1; page < MOST_PAGES_SOUGHT && !this.items.some(isMeant); page++) {
      if (signal.aborted || this.hasFailed || !this.hasMore) break;
      await this.loadMore();
    }
    return this.items.find(isMeant);
  }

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

  /** Shows items that are already known, such as saved ones, until the first page replaces them. */
  preview(items: readonly Item[]): void {
    if (this.lastPage === 0) this.items = items;
  }

  insert(item: Item): void {
    this.edit((items) => [item, ...this.without(items, this.#idOf(item))]);
  }

  update(id: Id, change: (item: Item) => Item): void {
    this.edit((items) => items.map((item) => (this.#idOf(item) === id ? change(item) : item)));
  }

  remove(id: Id): void {
    this.edit((items) => this.without(items, id));
    this.#removed.push(id);
  }

  /** Goes back some pages if items were removed, since later items have moved up into those pages. */
  private nextPage(): number {
    const removals = this.#removed.length - this.#removalsCovered;
    const pageSize = (this.items.length + removals) / this.lastPage;
    const pagesAgain = removals && Math.ceil(removals / pageSize);
    return this.lastPage + 1 - pagesAgain;
  }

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

  /** If a newer request replaces this one, waits for that one. */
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

  /** Gives undefined if the fresh first page must replace the whole list. */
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
