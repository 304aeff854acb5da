import { makeAutoObservable, observableShallow, reaction } from "mobx";
import type { ReactElement } from "react";
import type { PageMark, StackHistory } from "./BrowserHistory";
import { isHome } from "./isHome";
import { type LeaveGuard, type PageContent, PageEntry } from "./PageEntry";
import type { RouteTable } from "./RouteTable";
import { tapGuard } from "./TapGuard";

const HOME = "/";

/**
 * The open pages, with the top one last. Covered pages stay mounted. The browser's history follows the stack,
 * and the browser's back and forward buttons move the stack.
 */
export class PageStack {
  entries: PageEntry[] = [];
  /** Closed pages whose closing animation is still running. */
  leaving: PageEntry[] = [];
  isInFront = true;

  #table!: RouteTable;
  #history!: StackHistory;
  #askToLeave: LeaveGuard = () => true;
  #following: Promise<void> = Promise.resolve();

  constructor() {
    makeAutoObservable(this, {
      entries: observableShallow,
      leaving: observableShallow,
    });
  }

  /**
   * `askToLeave` is called when the user would lose something by leaving a page that has no guard of its own.
   */
  start(table: RouteTable, history: StackHistory, askToLeave?: LeaveGuard): void {
    this.#table = table;
    this.#history = history;
    this.#askToLeave = askToLeave ?? this.#askToLeave;
    history.onTravelled((hasMoved) => void this.followBrowser(hasMoved));

    const marks = history.marks ?? this.marksFor(history.location);
    this.entries = this.revive(marks.map((mark) => this.withoutSteps(mark)));
    this.tellBrowser();
  }

  get top(): PageEntry | undefined {
    return this.entries.at(-1);
  }

  get topPage(): PageEntry | undefined {
    return this.entries.findLast((entry) => entry.isPage);
  }

  get currentRoute(): string | undefined {
    return this.topPage?.content.route;
  }

  get previousRoute(): string | undefined {
    return this.entries.filter((entry) => entry.isPage).at(-2)?.content.route;
  }

  get isOutsideApp(): boolean {
    return this.entries[0]?.content.standsAlone ?? false;
  }

  isCovered(entry: PageEntry): boolean {
    const above = this.entries.slice(this.entries.indexOf(entry) + 1);
    return above.some((other) => other.isPage && other.settled);
  }

  /** Builds the covered pages ahead of time, so that they show at once when somebody goes back. */
  buildCovered(): void {
    for (const entry of this.entries) entry.build();
  }

  /** Resolves with the page's result when the page closes. */
  open<Result>(location: string, args?: unknown): Promise<Result | undefined> {
    const top = this.top;
    // A second tap while the page is still arriving means the same page.
    if (top?.location === location && !top.settled) return top.closed as Promise<Result>;
    return this.put(new PageEntry(this.contentFor(location, args)));
  }

  /** Opens a page without an address, which doesn't come back after a reload. */
  openPage<Result>(page: ReactElement): Promise<Result | undefined> {
    return this.put(new PageEntry(unnamed("page", page)));
  }

  openOverlay<Result>(overlay: ReactElement): Promise<Result | undefined> {
    return this.put(new PageEntry(unnamed("overlay", overlay)));
  }

  close(result?: unknown): void {
    const top = this.top;
    if (top && this.entries.length > 1) this.remove(top, result);
  }

  remove(entry: PageEntry, result?: unknown): void {
    const index = this.entries.indexOf(entry);
    if (index < 0) return;
    if (entry === this.top) this.leaving.push(entry);
    this.entries.splice(index, 1);
    entry.finish(result);
    this.tellBrowser();
  }

  replace(entry: PageEntry, location: string, args?: unknown): void {
    const index = this.entries.indexOf(entry);
    if (index < 0) return;
    this.entries.splice(index, 1, this.revived(location, args));
    entry.finish(undefined);
    this.tellBrowser();
  }

  /** Closes every page without asking, even if something was begun there, and opens a new one. */
  reset(location: string, args?: unknown): void {
    const former = this.entries;
    const top = this.top;
    this.leaving = top ? [top] : [];
    this.entries = [this.revived(location, args)];
    for (const entry of former.toReversed()) entry.finish(undefined);
    this.tellBrowser();
  }

  async back(): Promise<boolean> {
    const top = this.top;
    if (!top || top.stepBack() || this.entries.length < 2) return false;
    return this.leave(top);
  }

  /** Closes a page, unless its guard or the user refuses. Gives whether it has closed. */
  async leave(entry: PageEntry): Promise<boolean> {
    if (!(await entry.mayBeLeft(this.#askToLeave))) return false;
    this.remove(entry);
    return true;
  }

  stepBackWith(entry: PageEntry, step: () => void): () => void {
    const end = entry.stepBackWith(step);
    this.tellBrowser();
    return () => {
      end();
      this.tellBrowser();
    };
  }

  isBegun(): boolean {
    return this.entries.some((entry) => entry.isBegun());
  }

  /**
   * Opens a page and closes all others, unless the user has begun something. From a page that is `done`, the
   * others close down to the last one on which something would be lost.
   */
  startAgain(location: string, args?: unknown, done?: PageEntry): void {
    const last = this.entries.findLastIndex((entry) => entry !== done && entry.wouldLose());
    if (done ? last < 0 : !this.isBegun()) return this.reset(location, args);
    void this.open(location, args);
    if (done) for (const entry of this.entries.slice(last + 1, -1)) this.remove(entry);
  }

  /**
   * Keeps `args` in the browser's history, so that the page gets them after a reload. They must be plain
   * data.
   */
  keep(entry: PageEntry, args: unknown): void {
    entry.kept = args;
    this.tellBrowser();
  }

  forget(entry: PageEntry): void {
    this.leaving = this.leaving.filter((other) => other !== entry);
  }

  observe(entry: PageEntry, events: { covered?: () => void; uncovered?: () => void }): () => void {
    return reaction(
      () => this.topPage === entry,
      (onShow) => (onShow ? events.uncovered?.() : events.covered?.()),
    );
  }

  onReturn(entry: PageEntry, look: () => void): () => void {
    return reaction(
      () => this.isInFront && this.topPage === entry,
      (isSeen) => isSeen && look(),
    );
  }

  setInFront(isInFront: boolean): void {
    this.isInFront = isInFront;
  }

  private put<Result>(entry: PageEntry): Promise<Result | undefined> {
    tapGuard.noteOpening();
    this.entries.push(entry);
    this.tellBrowser();
    return entry.closed as Promise<Result | undefined>;
  }

  private contentFor(location: string, args?: unknown): PageContent {
    const { route, parameters } = this.#table.find(location);
    const visit = { location, parameters, arguments: args };
    route.prepare?.(visit);
    return {
      kind: "page",
      route: route.name,
      build: route.build,
      standsAlone: route.standsAlone,
      needsNoConsent: route.needsNoConsent,
      visit,
    };
  }

  /** Creates a page without an opening animation. */
  private revived(location: string, args?: unknown, key?: string): PageEntry {
    const entry = new PageEntry(this.contentFor(location, args), key);
    if (key) entry.kept = args;
    entry.settle();
    return entry;
  }

  /** Pages without an address can't be restored. */
  private revive(marks: readonly PageMark[]): PageEntry[] {
    const lost = marks.findIndex((mark) => !mark.location);
    const found = marks.filter(
      ({ location, args }, index) => location && (lost < 0 || index < lost || args !== undefined),
    );
    return found.map(({ location = HOME, args, key }) => this.revived(location, args, key));
  }

  /** Gives a page with an iframe a new key after a reload, so that the next step back leaves the page. */
  private withoutSteps(mark: PageMark): PageMark {
    const { route } = this.#table.find(mark.location ?? "");
    return route.hasFrame ? { ...mark, key: crypto.randomUUID() } : mark;
  }

  /**
   * Puts the home page below the page that is opened, so that the back button leads there. Pages for people
   * without the app (`standsAlone`) get none.
   */
  private marksFor(location: string): PageMark[] {
    const home = { key: crypto.randomUUID(), location: HOME };
    if (isHome(location.split("?")[0])) return [home];
    const page = { key: crypto.randomUUID(), location };
    return this.#table.find(location).route.standsAlone ? [page] : [home, page];
  }

  private get marks(): PageMark[] {
    const marks = this.entries.map(({ key, location, kept }): PageMark => ({
      key,
      location,
      args: kept,
    }));
    const [first] = this.entries;
    // On the first page, the browser's back button would leave the app. An extra entry in its history lets
    // the button call the page's back step instead.
    return first?.hasBackStep ? marks.toSpliced(1, 0, { key: `${first.key} step` }) : marks;
  }

  private tellBrowser(): void {
    for (const entry of this.entries) if (!this.isCovered(entry)) entry.build();
    this.#following = this.#following.then(() => this.alignBrowser());
  }

  private async alignBrowser(): Promise<void> {
    const { marks } = this;
    const shown = this.#history.marks ?? [];
    // The first entry can't be removed from the browser's history, only replaced.
    const kept = Math.max(sharedLength(shown, marks), 1);
    if (shown.length > kept) await this.#history.travel(kept - shown.length);

    // Updates the current entry, too, since its pages may have new arguments.
    this.#history.replace(marks.slice(0, kept));
    for (let length = kept + 1; length <= marks.length; length++)
      this.#history.push(marks.slice(0, length));
  }

  private async followBrowser(hasMoved: boolean): Promise<void> {
    const cameAt = performance.now();
    const target = this.#history.marks ?? this.marksFor(this.#history.location);
    const shared = sharedLength(target, this.marks);

    if (shared === target.length) {
      while (this.marks.length > shared && (await this.back())) tapGuard.noteBack(cameAt);
      if (hasMoved) this.leaving = [];
    } else if (shared === this.marks.length) {
      // Drops closing pages at once, since the page that comes back may be one of them.
      this.leaving = [];
      this.entries.push(...this.revive(target.slice(shared)));
    }
    this.tellBrowser();
  }
}

function unnamed(kind: PageContent["kind"], element: ReactElement): PageContent {
  const visit = { location: "", parameters: {}, arguments: undefined };
  return { kind, build: () => element, visit };
}

function sharedLength(some: readonly PageMark[], others: readonly PageMark[]): number {
  const different = some.findIndex((mark, index) => mark.key !== others[index]?.key);
  return different < 0 ? some.length : different;
}

export const pages = new PageStack();
