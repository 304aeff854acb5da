/*
 * Checks how the boxes start up, with `start` acting as a fresh launch of the app over the same
 * database.
 */
import "fake-indexeddb/auto";
import { expect, test, vi } from "vitest";

async function start() {
  // Without this the second import would give the same module, whose `init` throws when called
  // twice.
  vi.resetModules();
  const { GStorage } = await import("./GStorage");
  expect(() => GStorage.setting.get("privacyAccepted")).toThrow("not initialised");
  await GStorage.init();
  return GStorage;
}

test("a start deletes the entries of former home feeds, and no others", async () => {
  // Listed in alphabetical order, because a reopened box gives its keys in the order of the
  // database.
  const kept = [
    "discover_activity_hidden_refresh_count_v1",
    "discover_feed_tag_v1_0",
    "home_followed_feed_v1_all",
    "home_same_city_feed_v1_330100",
  ];
  const stale = ["home_feed_tag_v3_1", "home_feed_tab_v3_0", "discover_activity_hidden_v2"];
  const { localCache } = await start();
  await Promise.all([...stale, ...kept].map((key) => localCache.put(key, 1)));

  expect((await start()).localCache.keys()).toEqual(kept);
});

test("a second init fails and leaves the boxes open", async () => {
  const storage = await start();
  await storage.setting.put("privacyAccepted", true);
  await expect(storage.init()).rejects.toThrow("already initialised");
  expect(storage.setting.get("privacyAccepted")).toBe(true);
});
