/*
 * Runs the guard on fake timers, with a probe that reads a flag instead of asking the network, so
 * a minute passes at once and the flag can change midway. The clock is advanced asynchronously
 * because the guard awaits its probe, and aborts only after that promise has settled.
 */
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { NetworkUploadGuard } from "./NetworkUploadGuard";

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

function guardOn(network: { isThere: boolean }) {
  const guard = new NetworkUploadGuard([], async () => network.isThere);
  guard.start();
  return guard;
}

it("ends the upload within two seconds after the network is gone", async () => {
  const network = { isThere: true };
  const { signal } = guardOn(network).controller;
  await vi.advanceTimersByTimeAsync(60_000);
  expect(signal.aborted).toBe(false);
  network.isThere = false;
  await vi.advanceTimersByTimeAsync(2000);
  expect(signal.reason.message).toBe("网络不可用");
});

it("doesn't end an upload that makes progress, whatever the probe says", async () => {
  const guard = guardOn({ isThere: false });
  for (let second = 0; second < 10; second++) {
    guard.noteProgress();
    await vi.advanceTimersByTimeAsync(1000);
  }
  expect(guard.controller.signal.aborted).toBe(false);
  // Progress was last noted at 9 s, so the check at 10 s still lets the upload go on; the one at
  // 12 s finds 3 s of silence and probes.
  await vi.advanceTimersByTimeAsync(2000);
  expect(guard.controller.signal.aborted).toBe(true);
});

it("does nothing more once the upload has ended", async () => {
  const guard = guardOn({ isThere: false });
  guard.dispose();
  await vi.advanceTimersByTimeAsync(10_000);
  expect(guard.controller.signal.aborted).toBe(false);
});
