/*
 * Checks with fake timers how long the controls stay visible around locking the screen. The empty
 * feed is enough because a locked controller decides to hide before it reads anything from the
 * feed.
 */
import { expect, it, onTestFinished, vi } from "vitest";
import { FullscreenController } from "./FullscreenController";
import type { VideoFeedController } from "./VideoFeedController";

it("shows the lock until the next tap, and for a moment after it", () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const controls = new FullscreenController({} as VideoFeedController);
  controls.onOpen();
  controls.toggleLock();
  // A minute is far beyond both hiding delays, so a timer left running by `onOpen` or `toggleLock`
  // would fail the next check.
  vi.advanceTimersByTime(60_000);
  expect(controls.areControlsShown).toBe(true);
  controls.tap();
  expect(controls.areControlsShown).toBe(true);
  vi.advanceTimersByTime(2000);
  expect(controls.areControlsShown).toBe(false);
});
