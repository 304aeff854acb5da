/*
 * Checks the countdown with fake timers, whose clock can also jump as a phone's does.
 */
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { Scope } from "../../kernel/Scope";
import { Countdown } from "./Countdown";

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

it("counts down to zero by the second, and can be started again", () => {
  const countdown = new Countdown(new Scope());
  countdown.start(60);
  // 58.5 seconds remain, which are shown as 59.
  vi.advanceTimersByTime(1500);
  expect(countdown.secondsLeft).toBe(59);
  // Starting again must cancel the pending tick; the timer count at the end would reveal a
  // leftover one.
  countdown.start(60);
  vi.advanceTimersByTime(59_999);
  expect(countdown.secondsLeft).toBe(1);
  vi.advanceTimersByTime(1);
  expect(countdown.isRunning).toBe(false);
  expect(vi.getTimerCount()).toBe(0);
});

it("subtracts the time for which the phone has slept", () => {
  const countdown = new Countdown(new Scope());
  countdown.start(60);
  vi.setSystemTime(Date.now() + 40_000);
  // The clock has now moved 41 seconds in all, though only one tick has run.
  vi.advanceTimersByTime(1000);
  expect(countdown.secondsLeft).toBe(19);
});

it("continues from the same second when the phone's clock is set back", () => {
  const countdown = new Countdown(new Scope());
  countdown.start(60);
  vi.setSystemTime(Date.now() - 7_200_000);
  // The first tick finds more time than before and stays at 60; the second counts on from there.
  vi.advanceTimersByTime(2000);
  expect(countdown.secondsLeft).toBe(59);
});

it("stops when its page closes", () => {
  const scope = new Scope();
  new Countdown(scope).start(60);
  scope.end();
  expect(vi.getTimerCount()).toBe(0);
});
