/*
 * Runs the removal of old builds against a fake cache storage in which a map entry says whether
 * that build has its start page.
 */
import { afterEach, expect, it, vi } from "vitest";

// Must run before the import, as `appShell` puts `BUILD` into its cache name while loading.
vi.hoisted(() => Object.assign(globalThis, { BUILD: "3" }));
import { dropOldBuilds } from "./appShell";

afterEach(() => void vi.unstubAllGlobals());

it("keeps the last complete build before its own, and a newer one that is being installed", async () => {
  const isWhole = new Map(
    Object.entries({
      "app-1": true,
      appImageCacheKey: false,
      "app-2": true,
      "app-broken": false,
      "app-3": true,
      "app-4": false,
    }),
  );
  // `app-broken` is newer than `app-2` but has no start page, so `app-2` is kept.
  vi.stubGlobal("caches", {
    keys: async () => [...isWhole.keys()],
    match: async (_: string, { cacheName }: MultiCacheQueryOptions) =>
      isWhole.get(cacheName!) ? new Response() : undefined,
    delete: async (name: string) => isWhole.delete(name),
  });
  await dropOldBuilds();
  expect([...isWhole.keys()]).toEqual(["appImageCacheKey", "app-2", "app-3", "app-4"]);
});
