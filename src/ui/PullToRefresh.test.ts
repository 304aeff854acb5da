/*
 * Drives `PullToRefresh` with made-up finger positions and fake timers, to check when a pull
 * refreshes, when it closes and which gestures it ignores.
 */
import { beforeEach, expect, it, vi } from "vitest";
import { CLOSING_MS, OPEN, PullToRefresh } from "./PullToRefresh";

let finish: () => void;
/**
 * Stays pending until the test calls `finish`.
 */
const refresh = vi.fn(() => new Promise<void>((resolve) => (finish = resolve)));
let pull: PullToRefresh;

beforeEach(() => {
  vi.useFakeTimers();
  refresh.mockClear();
  pull = new PullToRefresh(refresh);
});

/**
 * Distances count from the start at (200, 300), not from the previous move: `[0, 14]` becomes
 * `move(200, 314)`.
 */
function drag(from: number, ...to: [x: number, y: number][]) {
  pull.begin(200, 300, from);
  for (const [x, y] of to) pull.move(200 + x, 300 + y);
}

it("refreshes with the finger still down, and lets go only after both are through", async () => {
  drag(0, [0, 10], [0, 14]);
  expect(refresh).not.toHaveBeenCalled();
  expect(pull.opening).toBeGreaterThan(0);
  pull.move(200, 330);
  pull.move(200, 400);
  expect(refresh).toHaveBeenCalledTimes(1);
  expect(pull.opening).toBe(OPEN);

  finish();
  // The refresh is through but the finger is still down, so even five seconds don't close the gap.
  await vi.advanceTimersByTimeAsync(5000);
  expect(pull.isRunning).toBe(true);
  pull.end();
  await vi.advanceTimersByTimeAsync(1000);
  // The opening is already 0, but `isRunning` holds for another `CLOSING_MS`.
  expect(pull).toMatchObject({ opening: 0, isRunning: true });
  await vi.advanceTimersByTimeAsync(CLOSING_MS);
  expect(pull.isRunning).toBe(false);
});

// The first move decides: `[20, 12]` goes more sideways than down, so the later `[60, 90]` doesn't
// count as a pull.
it.each([
  ["a swipe sideways", 0, [[20, 12] as const, [60, 90] as const]],
  ["a drag that began further down", 120, [[0, 10] as const, [0, 200] as const]],
  ["a scroll downwards", 0, [[0, -10] as const, [0, -200] as const]],
])("leaves %s alone", (_, scrollTop, moves) => {
  drag(scrollTop, ...moves.map(([x, y]): [number, number] => [x, y]));
  expect(refresh).not.toHaveBeenCalled();
  expect(pull.opening).toBe(0);
});
