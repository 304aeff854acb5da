// oxlint-disable-next-line import/no-unassigned-import
import "fake-indexeddb/auto";
import { openDB } from "idb";
import { expect, test, vi } from "vitest";
import type { Box } from "./Box";

/** A fresh start of the app over the same device. */
async function start() {
  vi.resetModules();
  const { GStorage } = await import("./GStorage");
  expect(() => GStorage.setting).toThrow("not initialised");
  await GStorage.init();
  return GStorage;
}

async function framesOf(box: string): Promise<number> {
  const database = await openDB("boxes");
  const count = await database.count(box);
  database.close();
  return count;
}

async function write(box: Box, times: number) {
  for (let count = 0; count < times; count++) await box.put("phone", String(count));
}

test("a start drops the home feeds and shows the activity card again", async () => {
  const kept = [
    "home_followed_feed_v1_all",
    "home_same_city_feed_v1_330100",
    "discover_feed_tag_v1_0",
    "discover_activity_hidden_refresh_count_v1",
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

test.each([
  { member: "userInfo", name: "userInfo", kept: 4 },
  { member: "historyword", name: "historyWord", kept: 10 },
] as const)(
  "$name compacts with more than $kept deleted entries",
  async ({ member, name, kept }) => {
    const box = (await start())[member];
    await write(box, kept + 1);
    expect(await framesOf(name)).toBe(kept + 1);

    await write(box, 1);
    await vi.waitFor(async () => expect(await framesOf(name)).toBe(1));
  },
);
