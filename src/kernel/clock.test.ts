/*
 * Checks the estimate of the server's time with fake timers, which stand still unless a test moves
 * them. The estimate is kept in the module and carries over from test to test, so each test first
 * calls `ask` to bring it into range.
 */
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { askForTime, isFresh, now } from "./clock";

const HOUR_MS = 60 * 60_000;
const ON_THE_WAY_MS = 300;
const SERVER_TIME = Date.UTC(2026, 11, 28, 12);

beforeEach(() => vi.useFakeTimers());
afterEach(() => vi.useRealTimers());

function ask(phoneIsAheadMs: number): void {
  vi.setSystemTime(SERVER_TIME + phoneIsAheadMs);
  const learnTime = askForTime();
  vi.advanceTimersByTime(ON_THE_WAY_MS);
  learnTime(SERVER_TIME);
}

// With the phone 2 hours ahead, the offset may lie from -2 h - 300 ms to -2 h + 1000 ms. The width
// of that range, 1300 ms, is the greatest error allowed here.
it.each([0, 2 * HOUR_MS, -2 * HOUR_MS])(
  "tells the server's time on a phone that is off by %i ms",
  (off) => {
    ask(off);
    expect(Math.abs(now() - SERVER_TIME)).toBeLessThanOrEqual(1000 + ON_THE_WAY_MS);
    vi.advanceTimersByTime(HOUR_MS);
    expect(Math.abs(now() - SERVER_TIME - HOUR_MS)).toBeLessThanOrEqual(1000 + ON_THE_WAY_MS);
  },
);

it("doesn't jump where an answer only confirms what is known", () => {
  ask(0);
  const before = now();
  // The second answer allows the same range, and the offset already lies in it.
  ask(0);
  expect(now()).toBe(before);
  askForTime()(Number.NaN);
  expect(now()).toBe(before);
});

it("trusts nothing from the future", () => {
  ask(0);
  expect([-1000, 0, 1000].map((ago) => isFresh(now() - ago, 500))).toEqual([false, true, false]);
});
