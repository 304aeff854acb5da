/*
 * Checks that scripts, pages and pictures still arrive from the network when the cache storage
 * hangs or rejects every call. Fake timers skip the waits that the answers allow the caches.
 */
import { afterEach, expect, it, vi } from "vitest";

vi.hoisted(() => Object.assign(globalThis, { BUILD: "1" }));
import { answerImage } from "./answerImage";
import { answerAsset, answerPage } from "./appShell";
import type { FetchEvent } from "./scope";

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

/**
 * Stands for storage that hangs: only the time limit in `askCaches.ts` can end the wait.
 */
const never = () => new Promise<never>(() => {});
const fail = () => Promise.reject(new Error("The storage is damaged"));

it.each([
  ["a script", answerAsset],
  ["a page", answerPage],
  ["a picture", answerImage],
])("%s comes from the network where the caches fail or never answer", async (_, answer) => {
  vi.useFakeTimers();
  vi.stubGlobal("location", new URL("https://app.test"));
  for (const ask of [never, fail]) {
    vi.stubGlobal("caches", { match: ask, open: ask });
    vi.stubGlobal("fetch", async () => new Response("sent"));
    const request = new Request("https://app.test/a");
    const event = { request, waitUntil: () => {} } as unknown as FetchEvent;
    // Both answers begin before the timers run, so the second request overlaps the first.
    for (const answered of [answer(event), answer(event)]) {
      await vi.runAllTimersAsync();
      expect(await (await answered).text()).toBe("sent");
    }
  }
});
