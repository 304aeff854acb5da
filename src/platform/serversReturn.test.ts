/*
 * Follows two retries that fail for ever through an outage and a recovery, on imitated timers and
 * an imitated network. Checks that they run together and that their pauses grow.
 */
import { expect, test, vi } from "vitest";
import { onServersReturn } from "./serversReturn";

test("runs all retries together, less often while they go on failing, and none that was cancelled", async () => {
  vi.useFakeTimers();
  vi.stubGlobal("navigator", { onLine: true });
  vi.stubGlobal("addEventListener", () => {});
  const probe = vi.fn<typeof fetch>().mockRejectedValue(new TypeError("no network"));
  vi.stubGlobal("fetch", probe);
  const attempts: string[] = [];
  const failAgain = (name: string) => {
    onServersReturn(() => {
      attempts.push(name);
      failAgain(name);
    });
  };
  failAgain("comments");
  failAgain("notices");
  // Cancels at once. The other two still wait, so the watch goes on.
  onServersReturn(() => attempts.push("left"))();

  await vi.advanceTimersByTimeAsync(60_000);
  expect(attempts).toEqual([]);
  probe.mockResolvedValue(new Response());
  // Probes are at most four seconds apart, so five seconds are enough for one to succeed.
  await vi.advanceTimersByTimeAsync(5000);
  expect(attempts).toEqual(["comments", "notices"]);

  await vi.advanceTimersByTimeAsync(10 * 60_000);
  // Pauses of 6, 12, 24 and 48 seconds, then 60 each, give about 26 attempts. A steady 3 seconds
  // would give about 400.
  expect(attempts.length).toBeGreaterThan(16);
  expect(attempts.length).toBeLessThan(32);
});
