import { makeAutoObservable, observableShallow, reaction } from "mobx";
import type { ReactElement } from "react";
import type { PageMark, StackHistory } from "./BrowserHistory";
import { isHome } from "./isHome";
import { type LeaveGuard, type PageContent, PageEntry } from "./PageEntry";
import type { RouteTable, Transition } from "./RouteTable";

const HOME = "/";

/**
 * The pages that are open, the top one last. Covered pages stay alive.
 * The browser's history follows the stack, and the browser's back and forward move the stack.
 */
export class PageStack {
  entries: PageEntry[] = [];
  /** Closed pages whose way out still shows. */
  leaving: PageEntry[] = [];
  /** Whether the app is on the screen, and not behind another one. */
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
   * Opens the pages that the address or a reload asks for. `askToLeave` asks whoever would lose something on
   * the page that they leave.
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

  /** The page on show or arriving, whatever dialogs lie over it. */
  get topPage(): PageEntry | undefined {
    return this.entries.findLast((entry) => entry.isPage);
  }

  /** The name of its route; none for an unnamed page. */
  get currentRoute(): string | undefined {
    return this.topPage?.content.route;
  }

  /** The name of the route that a back button leads to. */
  get previousRoute(): string | undefined {
    return this.entries.filter((entry) => entry.isPage).at(-2)?.content.route;
  }

  /** Whether the person only looks at what a link led to, and hasn't come into the app itself. */
  get isOutsideApp(): boolean {
    return this.entries[0]?.content.standsAlone ?? false;
  }

  /** Whether a page lies under others, out of sight. */
  isCovered(entry: PageEntry): boolean {
    const above = this.entries.slice(this.entries.indexOf(entry) + 1);
    return above.some((other) => other.isPage && other.settled);
  }

  /** Builds the pages that lie out of sight, so that a way back to them is short. */
  buildCovered(): void {
    for (const entry of this.entries) entry.build();
  }

  /** Opens a route by name and resolves with its result once it has closed. */
  open<Result>(location: string, args?: unknown): Promise<Result | undefined> {
    const top = this.top;
    // A second tap while the page is still arriving means the same page.
    if (top?.location === location && !top.settled) return top.closed as Promise<Result>;
    return this.put(new PageEntry(this.contentFor(location, args)));
  }

  /** Opens a page that has no name. */
  openPage<Result>(
    page: ReactElement,
    transition: Transition = "zoom",
  ): Promise<Result | undefined> {
    return this.put(new PageEntry(unnamed("page", page, transition)));
  }

  /** Opens a dialog or sheet over the page on show. The back button closes it like a page. */
  openOverlay<Result>(overlay: ReactElement): Promise<Result | undefined> {
    return this.put(new PageEntry(unnamed("overlay", overlay, "fade")));
  }

  /** Closes the top page. The first one stays. */
  close(result?: unknown): void {
    const top = this.top;
    if (top && this.entries.length > 1) this.remove(top, result);
  }

  /** Closes one page wherever it lies; those above it stay. */
  remove(entry: PageEntry, result?: unknown): void {
    const index = this.entries.indexOf(entry);
    if (index < 0) return;
    if (entry === this.top) this.leaving.push(entry);
    this.entries.splice(index, 1);
    entry.finish(result);
    this.tellBrowser();
  }

  /** Puts another page in the place of one, wherever it lies. Those above it stay. */
  replace(entry: PageEntry, location: string, args?: unknown): void {
    const index = this.entries.indexOf(entry);
    if (index < 0) return;
    this.entries.splice(index, 1, this.revived(location, args));
    entry.finish(undefined);
    this.tellBrowser();
  }

  /** Closes every page, whatever was begun there, and starts again with this one: for somebody else. */
  reset(location: string, args?: unknown): void {
    const former = this.entries;
    const top = this.top;
    this.leaving = top ? [top] : [];
    this.entries = [this.revived(location, args)];
    for (const entry of former.toReversed()) entry.finish(undefined);
    this.tellBrowser();
  }

  /** What a back button does: takes a step inside the top page or leaves it, if that page lets go. */
  async back(): Promise<boolean> {
    const top = this.top;
    if (!top || top.stepBack() || this.entries.length < 2) return false;
    return this.leave(top);
  }

  /** Closes a page for whoever wants to leave it, unless they have something there and stay for it. */
  async leave(entry: PageEntry): Promise<boolean> {
    if (!(await entry.mayBeLeft(this.#askToLeave))) return false;
    this.remove(entry);
    return true;
  }

  /** Has a back button take `step` inside the page, until the returned function is called. */
  stepBackWith(entry: PageEntry, step: () => void): () => void {
    const end = entry.stepBackWith(step);
    this.tellBrowser();
    return () => {
      end();
      this.tellBrowser();
    };
  }

  /** Whether a reset would throw away what somebody has begun, but for what they are `done` with. */
  isBegun(done?: PageEntry): boolean {
    return this.entries.some((entry) => entry !== done && entry.isBegun());
  }

  /** Starts again with this page, or opens it above what somebody has begun. A page that is `done` closes. */
  startAgain(location: string, args?: unknown, done?: PageEntry): void {
    if (!this.isBegun(done)) return this.reset(location, args);
    void this.open(location, args);
    if (done) this.remove(done);
  }

  /** Has a reload give the page `args`, which must be plain data. The browser keeps them with its history. */
  keep(entry: PageEntry, args: unknown): void {
    entry.kept = args;
    this.tellBrowser();
  }

  forget(entry: PageEntry): void {
    this.leaving = this.leaving.filter((other) => other !== entry);
  }

  /** Tells a page when others come to lie over it and when it is on show again. */
  observe(entry: PageEntry, events: { covered?: () => void; uncovered?: () => void }): () => void {
    return reaction(
      () => this.entries.findLast((other) => other.isPage) === entry,
      (onShow) => (onShow ? events.uncovered?.() : events.covered?.()),
    );
  }

  /** Tells a page when its person comes back to it, be it from the page above or from another app. */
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
      transition: route.transition ?? "zoom",
      standsAlone: route.standsAlone ?? false,
      needsNoConsent: route.needsNoConsent ?? false,
      visit,
    };
  }

  /** A page that is simply there, without arriving. */
  private revived(location: string, args?: unknown, key?: string): PageEntry {
    const entry = new PageEntry(this.contentFor(location, args), key);
    if (key) entry.kept = args;
    entry.settle();
    return entry;
  }

  /**
   * Pages above one without an address depend on it, so they go with it. Those that keep something of
   * their own, such as a begun form, stay.
   */
  private revive(marks: readonly PageMark[]): PageEntry[] {
    const lost = marks.findIndex((mark) => !mark.location);
    const found = marks.filter(
      ({ location, args }, index) => location && (lost < 0 || index < lost || args !== undefined),
    );
    return found.map(({ location = HOME, args, key }) => this.revived(location, args, key));
  }

  /**
   * Gives a page with a frame a new key, so that it is entered anew: the steps that were taken in the frame
   * stay in the browser's history after a reload, but lead nowhere.
   */
  private withoutSteps(mark: PageMark): PageMark {
    const { route } = this.#table.find(mark.location ?? "");
    return route.hasFrame ? { ...mark, key: crypto.randomUUID() } : mark;
  }

  /** An address from outside opens over the home page, so that back leads home. */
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
    // On the first page the browser's back would leave the app. With an extra mark it takes the page's own
    // step instead.
    return first?.hasBackStep ? marks.toSpliced(1, 0, { key: `${first.key} step` }) : marks;
  }

  private tellBrowser(): void {
    for (const entry of this.entries) if (!this.isCovered(entry)) entry.build();
    this.#following = this.#following.then(() => this.alignBrowser());
  }

  private async alignBrowser(): Promise<void> {
    const { marks } = this;
    const shown = this.#history.marks ?? [];
    // The browser's first entry can't be taken back, only rewritten.
    const kept = Math.max(sharedLength(shown, marks), 1);
    if (shown.length > kept) await this.#history.travel(kept - shown.length);

    // Pages may have kept something new while others lay over them.
    this.#history.replace(marks.slice(0, kept));
    for (let length = kept + 1; length <= marks.length; length++)
      this.#history.push(marks.slice(0, length));
  }

  /** The person used the browser's own back or forward. */
  private async followBrowser(hasMoved: boolean): Promise<void> {
    const target = this.#history.marks ?? this.marksFor(this.#history.location);
    const shared = sharedLength(target, this.marks);

    if (shared === target.length) {
      while (this.marks.length > shared && (await this.back())) continue;
      if (hasMoved) this.leaving = [];
    } else if (shared === this.marks.length) {
      // The page that comes back may be the very one on its way out.
      this.leaving = [];
      this.entries.push(...this.revive(target.slice(shared)));
    }
    this.tellBrowser();
  }
}

function unnamed(
  kind: PageContent["kind"],
  element: ReactElement,
  transition: Transition,
): PageContent {
  const visit = { location: "", parameters: {}, arguments: undefined };
  return { kind, build: () => element, transition, visit };
}

function sharedLength(some: readonly PageMark[], others: readonly PageMark[]): number {
  const different = some.findIndex((mark, index) => mark.key !== others[index]?.key);
  return different < 0 ? some.length : different;
}

export const pages = new PageStack();
