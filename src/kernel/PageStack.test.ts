/*
 * Runs `PageStack` against an in-memory browser history and a small route table, and checks the
 * open pages, the results their openers get and the position in the history. Before each test
 * `start` makes a new history and stack; some tests call it again to begin at another address. The
 * stack's entries change at once but the history follows asynchronously, so tests await `settled`
 * before they rely on `history`. For a reload, a second stack starts on the same history and
 * rebuilds its pages from what the first one left there.
 */
import { createElement } from "react";
import { beforeEach, describe, expect, it, vi } from "vitest";
import type { PageMark, StackHistory } from "./BrowserHistory";
import type { PageController } from "./PageEntry";
import { PageStack } from "./PageStack";
import { RouteTable } from "./RouteTable";
import { tapGuard } from "./TapGuard";

/** A browser tab's history: going back is asynchronous, and a push drops the entries ahead. */
class FakeHistory implements StackHistory {
  entries: { marks?: readonly PageMark[]; location: string }[];
  index = 0;
  private listener = (_hasMoved: boolean) => {};

  constructor(location = "/") {
    this.entries = [{ location }];
  }
  get marks() {
    return this.entries[this.index]?.marks;
  }
  get location() {
    return this.entries[this.index]?.location ?? "";
  }
  push(marks: readonly PageMark[]) {
    // Steps forward, then cuts everything from there on: with three entries and `index` 0, a push
    // leaves two entries and `index` 1.
    this.entries.splice(++this.index, Infinity, this.entryFor(marks));
  }
  replace(marks: readonly PageMark[]) {
    this.entries[this.index] = this.entryFor(marks);
  }
  /**
   * Moves only after a microtask, and doesn't call the listener: `BrowserHistory` likewise keeps
   * the event of its own travel from it.
   */
  async travel(steps: number) {
    await Promise.resolve();
    this.index += steps;
  }
  onTravelled(listener: (hasMoved: boolean) => void) {
    // There is one listener, so a later registration replaces the former one, where
    // `window.addEventListener` would add to it.
    this.listener = listener;
  }
  /** The user presses the browser's back (-1) or forward (1). */
  async press(steps: number) {
    // The position changes before the listener hears of it, as in a browser. A stack that wants to
    // stay must therefore travel back to where it was.
    this.index += steps;
    this.listener(false);
    await settled();
  }
  private entryFor(marks: readonly PageMark[]) {
    // Follows the same rule as `addressOf` in `BrowserHistory`: an overlay over "/setting" has no
    // location, so the address remains "/setting".
    return { marks, location: marks.findLast((mark) => mark.location)?.location ?? "/" };
  }
}

/**
 * A timer fires after all pending microtasks, so chains of resolved promises, including the fake's
 * `travel`, have run by then.
 */
const settled = () => new Promise((resolve) => setTimeout(resolve));
const build = () => createElement("p");
const table = new RouteTable(
  [
    ...["/", "/home", "/login", "/video/:postId", "/setting"].map((name) => ({ name, build })),
    { name: "/shared", build, standsAlone: true },
  ],
  { name: "/notfound", build },
);

let history: FakeHistory;
let stack: PageStack;

function start(location = "/") {
  history = new FakeHistory(location);
  stack = new PageStack();
  stack.start(table, history);
}

const routes = () => stack.entries.map((entry) => entry.content.route ?? "unnamed");

describe("PageStack", () => {
  beforeEach(() => start());

  it("reads path and query parameters, and gives unknown names to the not-found page", () => {
    // The escaped slash must not split the segment, and the `postId` in the path wins over the
    // "no" in the query.
    void stack.open("/video/a%2Fb?coverUrl=c%20d&postId=no", { x: 1 });
    expect(stack.top?.content).toMatchObject({
      route: "/video/:postId",
      visit: { parameters: { postId: "a/b", coverUrl: "c d" }, arguments: { x: 1 } },
    });
    void stack.open("/nowhere");
    expect(stack.currentRoute).toBe("/notfound");
  });

  it("opens an address over the home page, unless its page is for those outside the app", () => {
    start("/setting");
    expect([routes(), stack.isOutsideApp]).toEqual([["/", "/setting"], false]);
    start("/home");
    // The start address "/home" gives the single page "/", with nothing stacked over it.
    expect(routes()).toEqual(["/"]);
    start("/shared?id=1");
    void stack.open("/setting");
    expect([routes(), stack.isOutsideApp]).toEqual([["/shared", "/setting"], true]);
  });

  it("resolves every page's result, however it closes", async () => {
    const asked = stack.open("/setting");
    stack.close("saved");
    const wentBack = stack.open("/setting");
    await settled();
    await history.press(-1);
    const below = stack.open("/setting");
    const inner = stack.openPage(build());
    // Closes two pages at once. If either promise stayed pending, `Promise.all` below would never
    // resolve.
    stack.reset("/home");
    expect(await Promise.all([asked, wentBack, below, inner])).toEqual([
      "saved",
      undefined,
      undefined,
      undefined,
    ]);
    expect(routes()).toEqual(["/home"]);
  });

  it("opens a page once when it is tapped twice", async () => {
    const first = stack.open("/login");
    // The second call opens nothing but shares the outcome of the first, so both openers get
    // `true`.
    const second = stack.open("/login");
    expect(routes()).toEqual(["/", "/login"]);
    stack.close(true);
    expect(await Promise.all([first, second])).toEqual([true, true]);
  });

  it("keeps the address and the browser's back in step, also after a quick open and close", async () => {
    void stack.open("/login");
    stack.close();
    void stack.open("/setting");
    void stack.openOverlay(build());
    await settled();
    // "/login" has left no entry behind: home is 0, "/setting" 1 and the overlay 2, which shows
    // the address of the page below it.
    expect([history.location, history.index]).toEqual(["/setting", 2]);

    await history.press(-1);
    expect(routes()).toEqual(["/", "/setting"]);
    await history.press(-1);
    expect(routes()).toEqual(["/"]);
    // The page was closed on the way back, so it has to be opened again from what the history
    // entry holds.
    await history.press(1);
    expect(routes()).toEqual(["/", "/setting"]);
  });

  it("leaves no way back to the pages before a reset", async () => {
    void stack.open("/setting");
    void stack.open("/login");
    await settled();
    stack.reset("/home");
    await settled();
    // The two pages had brought the index to 2. A reset that only added an entry would leave them
    // within reach of the back button.
    expect([history.index, history.location]).toEqual([0, "/home"]);
  });

  it("removes a page from the middle and leaves the others open", async () => {
    const middle = stack.open("/login");
    const entry = stack.top;
    void stack.open("/setting");
    await settled();
    if (entry) stack.remove(entry, "gone");
    await settled();
    expect(await middle).toBe("gone");
    expect(routes()).toEqual(["/", "/setting"]);
    // One press is enough to reach home, so the removed page leaves no empty step in the history.
    await history.press(-1);
    expect(routes()).toEqual(["/"]);
  });

  it("replaces a page under the overlay that lies over it", async () => {
    const former = stack.open("/login");
    const entry = stack.top;
    void stack.openOverlay(build());
    await settled();
    if (entry) stack.replace(entry, "/setting", { x: 1 });
    await settled();
    expect(await former).toBeUndefined();
    expect(routes()).toEqual(["/", "/setting", "unnamed"]);
    // The new page counts as settled at once; until a page is settled, the one below it still
    // shows.
    expect(stack.entries[1]).toMatchObject({
      settled: true,
      content: { visit: { arguments: { x: 1 } } },
    });
    expect([history.location, history.index]).toEqual(["/setting", 2]);
  });

  it("stays when the page refuses to be left, and the browser returns to it", async () => {
    void stack.open("/setting");
    await settled();
    const guard = vi.fn(async () => false);
    stack.top?.guardWith(guard);
    await history.press(-1);
    expect(guard).toHaveBeenCalledOnce();
    // The press had already moved the browser to index 0, so index 1 shows that the stack
    // travelled forward again after the refusal.
    expect([routes().length, history.location, history.index]).toEqual([2, "/setting", 1]);
  });

  it("goes back inside a page that has steps", async () => {
    void stack.open("/login");
    await settled();
    const step = vi.fn();
    const noteBack = vi.spyOn(tapGuard, "noteBack");
    const end = stack.top?.stepBackWith(step);
    await history.press(-1);
    expect(step).toHaveBeenCalledOnce();
    expect(routes()).toEqual(["/", "/login"]);
    // A step inside the page isn't reported to the tap guard as going back; only the press that
    // closes the page is.
    expect(noteBack).not.toHaveBeenCalled();
    end?.();
    await history.press(-1);
    expect(routes()).toEqual(["/"]);
    expect(noteBack).toHaveBeenCalledOnce();
  });

  it("tells the tap guard of whatever opens", () => {
    const noteOpening = vi.spyOn(tapGuard, "noteOpening");
    void stack.open("/setting");
    void stack.openOverlay(build());
    expect(noteOpening).toHaveBeenCalledTimes(2);
  });

  it("stays in the app when the first page has a step to go back", async () => {
    const first = stack.top!;
    // `end` is read only when the step is taken, after it has been assigned. Taking the step also
    // withdraws it.
    const end = stack.stepBackWith(first, () => end());
    void stack.openOverlay(build());
    await settled();
    await history.press(-1);
    // The first press closes just the overlay and leaves the step in place.
    expect([routes(), first.hasBackStep]).toEqual([["/"], true]);
    await history.press(-1);
    // The second press takes the step. An index of -1 would mean that the browser had gone past
    // the first entry and out of the app.
    expect([first.hasBackStep, history.index]).toEqual([false, 0]);
  });

  it("comes back after a reload with the pages that have an address", async () => {
    void stack.open("/setting");
    void stack.openPage(build());
    void stack.open("/login");
    await settled();

    const reloaded = new PageStack();
    reloaded.start(table, history);
    await settled();
    // The page from `openPage` has no address to be rebuilt from, and "/login" above it goes too,
    // so the browser ends at index 1.
    expect(reloaded.entries.map((entry) => entry.location)).toEqual(["/", "/setting"]);
    expect([history.location, history.index]).toEqual(["/setting", 1]);
  });

  it("gives a page back after a reload what it asked to keep", async () => {
    void stack.open("/setting", { secret: true });
    stack.keep(stack.top!, { tab: 2 });
    void stack.open("/login");
    await settled();
    expect(history.index).toBe(2);

    const reloaded = new PageStack();
    reloaded.start(table, history);
    const given = reloaded.entries.map((entry) => entry.content.visit.arguments);
    // The opening argument `secret` doesn't come back, only what was passed to `keep`. "/login"
    // kept nothing and gets `undefined`.
    expect(given).toEqual([undefined, { tab: 2 }, undefined]);
  });

  it("brings a begun form back after a reload, without the sheet that led to it", async () => {
    void stack.openOverlay(build());
    void stack.open("/setting");
    stack.keep(stack.top!, { text: "begun" });
    await settled();

    const reloaded = new PageStack();
    reloaded.start(table, history);
    await settled();
    expect(reloaded.entries.map((entry) => entry.location)).toEqual(["/", "/setting"]);
    // Only the sheet is dropped here, not the page above it, so "/setting" moves from index 2 down
    // to 1.
    expect([history.location, history.index]).toEqual(["/setting", 1]);
  });

  it("remembers what a page keeps while a sheet lies over it", async () => {
    void stack.open("/setting");
    void stack.openOverlay(build());
    await settled();
    // The browser now stands at the sheet's entry, while the page's own entry lies one step back,
    // written before this text. After the close a reload reads that entry, so the new text must
    // reach it as well.
    stack.keep(stack.entries[1]!, { text: "last words" });
    await settled();
    stack.close();
    await settled();

    const reloaded = new PageStack();
    reloaded.start(table, history);
    expect(reloaded.top?.content.visit.arguments).toEqual({ text: "last words" });
  });

  it("puts the home page under an address from outside, without a view until it is needed", async () => {
    start("/video/7");
    await settled();
    expect(routes()).toEqual(["/", "/video/:postId"]);
    expect(history.index).toBe(1);
    expect(stack.entries.map(({ isBuilt }) => isBuilt)).toEqual([false, true]);
    // Closing uncovers the home page, which needs its view from this moment.
    stack.close();
    expect(stack.top?.isBuilt).toBe(true);
  });

  it("asks before leaving a page loses something, unless the page keeps it", async () => {
    const ask = vi.fn(() => false);
    // The third argument is the question for pages without a guard of their own; `false` means
    // stay.
    stack.start(table, history, ask);
    const leave = async (controller: PageController) => {
      void stack.open("/setting");
      stack.top!.follow(controller);
      const hasLeft = await stack.back();
      // After a refusal the page is still open. `close` doesn't ask, so the next case begins with
      // the same pages.
      if (!hasLeft) stack.close();
      return hasLeft;
    };
    expect(await leave({})).toBe(true);
    // `isKept` outweighs `isBegun`: nothing would be lost, so nobody is asked.
    expect(await leave({ isBegun: true, isKept: true })).toBe(true);
    expect(ask).not.toHaveBeenCalled();
    expect(await leave({ isBegun: true })).toBe(false);

    void stack.open("/setting");
    // Typed fields alone count as a loss, without any controller.
    stack.top!.followFields(() => true);
    expect(await stack.leave(stack.top!)).toBe(false);
    ask.mockReturnValue(true);
    expect(await stack.leave(stack.top!)).toBe(true);
  });

  it("starts again above what somebody has begun, and closes all else", () => {
    void stack.open("/setting");
    stack.top!.follow({ isBegun: true });
    stack.startAgain("/home");
    // The begun page stays, and so does the home page under it. Once it is removed, the next call
    // closes everything but the new "/home".
    expect(routes()).toEqual(["/", "/setting", "/home"]);
    stack.remove(stack.entries[1]!);
    stack.startAgain("/home");
    expect(routes()).toEqual(["/home"]);
  });

  it("closes a finished page with all below it on which nothing would be lost", () => {
    void stack.open("/setting");
    stack.top!.follow({ isBegun: true });
    void stack.open("/video/7");
    stack.top!.follow({ isBegun: true, isKept: true });
    void stack.open("/login");
    stack.top!.follow({ isBegun: true });
    // The third argument names the finished page, which closes although it is begun. "/video/7"
    // closes too because it is kept, but "/setting" would lose something, so closing stops there.
    stack.startAgain("/home", undefined, stack.top);
    expect(routes()).toEqual(["/", "/setting", "/home"]);
  });

  it("has a page look again when its person comes back from another page or another app", () => {
    const look = vi.fn();
    stack.onReturn(stack.top!, look);
    void stack.openOverlay(build());
    stack.close();
    // Closing an overlay is no return, since the page was never left.
    expect(look).not.toHaveBeenCalled();
    void stack.open("/setting");
    stack.setInFront(false);
    stack.setInFront(true);
    // The app came to the front, but "/setting" still covers the page, so the page must wait until
    // that closes.
    expect(look).not.toHaveBeenCalled();
    stack.close();
    expect(look).toHaveBeenCalledTimes(1);
    stack.setInFront(false);
    stack.setInFront(true);
    expect(look).toHaveBeenCalledTimes(2);
  });

  it("tells a page when another covers it, but not for a dialog", () => {
    const events: string[] = [];
    const [home] = stack.entries;
    if (home)
      stack.observe(home, {
        covered: () => events.push("covered"),
        uncovered: () => events.push("uncovered"),
      });
    void stack.openOverlay(build());
    // An overlay leaves the page below in view, so neither event is sent.
    expect(events).toEqual([]);
    void stack.open("/login");
    stack.close();
    expect(events).toEqual(["covered", "uncovered"]);
  });
});
