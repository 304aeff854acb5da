/*
 * Plays touches to a `TapGuard` on a fake clock and checks which of them get through. Simple
 * objects take the place of the page, its buttons and the browser's globals, so a test decides
 * when a frame is painted or a removal is reported. The tables of cases go through `tapTwice`: a
 * tap, something that happens, a wait, and a second tap. `send` adds an event to `heard` unless
 * the guard has stopped it.
 */
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { TapGuard } from "./TapGuard";

/**
 * Too short for a second tap on the same button, which needs 250 ms. `SOON` is past that but
 * within the 500 ms of reaction, and `LATER` is past both but within the 1000 ms for a decision.
 */
const AT_ONCE = 100;
const SOON = 300;
const LATER = 700;
/**
 * The button spans 20 to 370 across and 760 to 800 down. `NEARBY` is about 18 pixels from here,
 * `ELSEWHERE` 80 and outside the button, `OTHER_END` 240 but still on it.
 */
const HERE = [300, 780] as const;
const NEARBY = [310, 765] as const;
const ELSEWHERE = [300, 700] as const;
const OTHER_END = [60, 780] as const;

class Page {
  readonly contains = (button: Button) => button.page === this;
}

class Button {
  isConnected = true;
  ariaLabel: string | null = null;
  page: Page | null = new Page();
  top = 760;
  readonly closest = () => this.page;
  readonly getBoundingClientRect = () => ({
    left: 20,
    right: 370,
    top: this.top,
    bottom: this.top + 40,
  });
}

let guard: TapGuard;
let screen: EventTarget;
let button: Button;
let noteRemoval: () => void;
let end: () => void;
let frameMs: number;
let heard: string[];

beforeEach(() => {
  vi.useFakeTimers();
  button = new Button();
  // Its `closest` looks `button` up at each call, so a test changes what lies under the finger by
  // assigning to `button`.
  screen = Object.assign(new EventTarget(), { closest: () => button });
  vi.stubGlobal("addEventListener", screen.addEventListener.bind(screen));
  vi.stubGlobal("document", { documentElement: { dataset: {} } });
  vi.stubGlobal("PointerEvent", Event);
  vi.stubGlobal("MutationObserver", function MutationObserver(tell: () => void) {
    noteRemoval = tell;
    return { observe: () => {}, disconnect: () => {} };
  });
  // The guard waits for two frames, so at 16 ms each a change counts as seen after 32 ms.
  vi.stubGlobal("requestAnimationFrame", (draw: () => void) => setTimeout(draw, frameMs));
  frameMs = 16;
  guard = new TapGuard();
  end = guard.watch();
  heard = [];
});

afterEach(() => {
  end();
  vi.unstubAllGlobals();
  vi.useRealTimers();
});

function send(type: string, [clientX, clientY]: readonly [number, number], detail = 1) {
  const event = new Event(type, { cancelable: true });
  const timeStamp = { value: performance.now() };
  // The guard compares this with `performance.now()`, so both must follow the fake clock. The
  // built-in `timeStamp` has only a getter, which `Object.assign` couldn't overwrite.
  Object.defineProperty(event, "timeStamp", timeStamp);
  const stop = vi.spyOn(event, "stopPropagation");
  screen.dispatchEvent(Object.assign(event, { clientX, clientY, detail }));
  if (stop.mock.calls.length === 0) heard.push(type);
}

function tap(place: readonly [number, number]) {
  for (const type of ["pointerdown", "pointerup", "mousedown", "click"]) send(type, place);
}

function tapTwice(place: readonly [number, number], wait: number, change?: () => void) {
  tap(HERE);
  change?.();
  vi.advanceTimersByTime(wait);
  heard = [];
  tap(place);
  return heard.includes("click");
}

const change = () => guard.noteChange();
const comeAnew = () => {
  change();
  button = new Button();
};
/**
 * Moves the tapped row down to 820 and puts another button of the same page at 760, without
 * telling the guard.
 */
const moveRows = () => {
  const { page } = button;
  button.top += 60;
  button = Object.assign(new Button(), { page });
};
const runNumbers = () => {
  for (let frame = 0; frame < 40; frame++) noteRemoval();
};
const slowPhone = () => {
  frameMs = 200;
  change();
};
/**
 * The removed button keeps its page, so `noteRemoval` starts no new change. The old one was seen
 * at 32 ms, and the tap at 800 is past 532.
 */
const leftPageGoes = () => {
  change();
  vi.advanceTimersByTime(LATER);
  button.isConnected = false;
  button = new Button();
  noteRemoval();
};
const wordBetween = () => {
  change();
  screen.dispatchEvent(new Event("keydown"));
};
/**
 * `delay` dates the step back later than the call: with 700 and 300 it lies at 1000 ms, after the
 * second tap at 800.
 */
const goBackAfter =
  (wait: number, delay = 0) =>
  () => {
    vi.advanceTimersByTime(wait);
    guard.noteBack(performance.now() + delay);
    change();
  };
const openAfterBack = () => {
  goBackAfter(LATER)();
  guard.noteOpening();
};
const answerThatTakesLong = () => {
  vi.advanceTimersByTime(5000);
  change();
};

it.each([
  ["on a page that the first tap has opened", NEARBY, AT_ONCE, change, false],
  ["on a page that opens seconds after the first tap", NEARBY, AT_ONCE, answerThatTakesLong, false],
  ["on a page that a slow phone has only just painted", HERE, LATER, slowPhone, false],
  ["on a page seen before the closed one is removed", HERE, AT_ONCE, leftPageGoes, true],
  ["after a key was pressed", HERE, AT_ONCE, wordBetween, true],
  ["after going back by the phone", HERE, AT_ONCE, goBackAfter(LATER), true],
  ["on what has opened since going back", HERE, AT_ONCE, openAfterBack, false],
  ["after a tap and a step back in one hurry", HERE, AT_ONCE, goBackAfter(SOON), false],
  ["before a slow phone has gone back", HERE, AT_ONCE, goBackAfter(LATER, SOON), false],
  ["on a page that has been in sight for a while", HERE, LATER, change, true],
  ["in another place", ELSEWHERE, AT_ONCE, comeAnew, true],
  ["on the same button", HERE, AT_ONCE, undefined, true],
] as const)("judges a second tap %s", (_, place, wait, happens, counts) => {
  expect(tapTwice(place, wait, happens)).toBe(counts);
  expect(heard.includes("mousedown")).toBe(counts);
  expect(heard.includes("pointerup")).toBe(counts);
});

it.each([
  ["goes back twice", "返回", "返回", SOON, { counts: true }],
  ["has a shaky hand", "返回", "返回", AT_ONCE, { counts: false }],
  ["hits another button", "取消", "返回", SOON, { counts: false }],
])("judges a second tap when somebody %s", (_, first, second, wait, { counts }) => {
  button.ariaLabel = first;
  // The new button has a page of its own, so an equal name makes it count as the same button. Then
  // 300 ms are enough, and 100 aren't.
  const comesAnew = () => {
    guard.noteChange();
    button = Object.assign(new Button(), { ariaLabel: second });
  };
  expect(tapTwice(HERE, wait, comesAnew)).toBe(counts);
});

it.each([
  ["has just moved up", SOON, { counts: false }],
  ["was seen there", LATER, { counts: true }],
])("judges a second tap on the next row's button, which %s", (_, wait, { counts }) => {
  button.ariaLabel = "已关注";
  const rowGoes = () => {
    vi.advanceTimersByTime(1500);
    const { page, ariaLabel } = button;
    // Without a page, the removed button makes `noteRemoval` note a change, seen at 1532 ms. A
    // second tap at 1800 is too early, one at 2200 isn't.
    Object.assign(button, { isConnected: false, page: null });
    button = Object.assign(new Button(), { page, ariaLabel });
    noteRemoval();
  };
  expect(tapTwice(HERE, wait, rowGoes)).toBe(counts);
});

it("knows a confirmation that comes too soon, even on a button of the same name", () => {
  button.ariaLabel = "确认注销";
  const isHastyAfter = (wait: number) => tapTwice(HERE, wait, change) && guard.isHasty;
  // The button and its name stay, so each second tap counts. It is hasty until 1032 ms after the
  // change, that is, 32 for painting and 1000 for reading.
  expect([300, 900, 1200].map(isHastyAfter)).toEqual([true, true, false]);
  send("click", HERE, 0);
  expect(guard.isHasty).toBe(false);
});

it.each([
  ["the other end of a button that stays", change, false],
  ["what has come to the place of a wide button", comeAnew, false],
  ["a row that has moved there, though nothing told of it", moveRows, false],
  ["a button while numbers run elsewhere", runNumbers, true],
])("decides by a second tap on %s", (_, happens, decides) => {
  // At 900 ms the click gets through in all four cases, so only `isHasty` tells them apart.
  expect(tapTwice(OTHER_END, 900, happens) && !guard.isHasty).toBe(decides);
});

it("doesn't take a hurried confirmation as a sign that the question was read", () => {
  button.ariaLabel = "确认注销";
  tap(HERE);
  change();
  const isHasty = [300, 600, 900, 1200].map(() => {
    vi.advanceTimersByTime(300);
    tap(HERE);
    return guard.isHasty;
  });
  // The tap at 300 ms is hasty, so the one at 600 is still measured from the change. Only 1200 is
  // past 1032.
  expect(isHasty).toEqual([true, true, true, false]);
});

it("knows a hurried confirmation when a busy phone reports both touches before their clicks", () => {
  for (const _ of "12") {
    send("pointerdown", HERE);
    vi.advanceTimersByTime(900);
  }
  send("click", HERE);
  change();
  // The first click has used up the last touch, so this one is timed by its own event. It is hasty
  // however late it comes, since the change isn't painted yet.
  send("click", HERE);
  expect(guard.isHasty).toBe(true);
});

it("drops a tap that a change overtakes, and each further one of a hasty finger", () => {
  tap(HERE);
  send("pointerdown", HERE);
  change();
  heard = [];
  // This touch began before the change. Once dropped, it doesn't become the former tap, so those
  // at 100, 200 and 300 ms are still measured against the first.
  send("click", HERE);
  for (let time = 0; time < 3; time++) {
    vi.advanceTimersByTime(AT_ONCE);
    tap(NEARBY);
  }
  expect(heard).not.toContain("click");
});

it("takes two quick taps on something that has just come", () => {
  button.top = 680;
  tap(ELSEWHERE);
  comeAnew();
  heard = [];
  for (let time = 0; time < 2; time++) {
    vi.advanceTimersByTime(AT_ONCE);
    tap(HERE);
  }
  // The first of the two came after the change was seen and wasn't hasty, so the second passes
  // although it hits the same place 100 ms later.
  expect(heard.filter((type) => type === "click")).toHaveLength(2);
});

it("leaves a swipe and a keyboard alone", () => {
  tap(HERE);
  change();
  heard = [];
  send("pointerdown", HERE);
  // Ends 80 pixels from where it began, more than the 8 allowed for a tap, so it isn't stopped.
  send("pointerup", ELSEWHERE);
  send("click", [0, 0], 0);
  expect(heard).toEqual(["pointerdown", "pointerup", "click"]);
});

it("knows what somebody can have seen before they tapped; a key is pressed without haste", () => {
  const shown = performance.now();
  vi.advanceTimersByTime(SOON);
  tap(HERE);
  expect(guard.isAnswerTo(shown)).toBe(false);
  // A click by keyboard sets the time of the tap to `Infinity`, which is late enough for anything
  // shown.
  send("click", HERE, 0);
  expect(guard.isAnswerTo(shown)).toBe(true);
  vi.advanceTimersByTime(LATER);
  tap(HERE);
  expect(guard.isAnswerTo(shown)).toBe(true);
});
