/*
 * Checks how long the kept faces are used, and what becomes of them when requests fail, changes
 * overlap or the account changes. The tests move a faked clock to make a list stale, and make the
 * server fail or answer late. Each begins with an empty cache, but none deletes faces from the
 * server, so they compare with an earlier answer or look only at the top of the list.
 */
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { createFace, updateFace } from "../api/faces";
import { useTestServer } from "../api/testServer";
import { GStorage } from "../storage/GStorage";
import { FaceCacheService } from "./FaceCacheService";

const server = useTestServer();
const LIST = "/api/v1/faces/user";
const details = { description: "", tags: [], imageUrls: [], isPublic: false, price: 0 };
/**
 * Counts on through all tests, so that no two calls of `create` pass the same key.
 */
let lastKey = 0;
const create = (name: string) => createFace({ ...details, name }, `face-${++lastKey}`);

async function names(): Promise<string[]> {
  return (await FaceCacheService.getUserFaces()).map(({ name }) => name);
}

function passMinutes(minutes: number): void {
  vi.setSystemTime(Date.now() + minutes * 60_000);
}

beforeEach(async () => {
  vi.useFakeTimers({ toFake: ["Date"] });
  await GStorage.localCache.clear();
  await server.signIn(1);
});
afterEach(() => vi.useRealTimers());

it("asks the server once an hour, and does without it when it fails", async () => {
  // This also fills the cache. It must hold at least one face, since a failure with nothing kept
  // would be thrown further down.
  const before = await names();
  await create("陆舟");
  passMinutes(50);
  expect(await names()).toEqual(before);
  // 50 + 20 = 70 minutes, which is past the hour, so the next read asks the server.
  passMinutes(20);
  await server.fail({ path: LIST, status: 500 });
  expect(await names()).toEqual(before);
  // The failed request didn't renew the time of the list, so this read asks again at once.
  expect(await names()).toEqual(["陆舟", ...before]);
});

it("doesn't take one added face for the whole list", async () => {
  await create("先来");
  const added = await create("后到");
  // Adding a face stores no fetch time. The list therefore still counts as stale, and the next
  // read also brings "先来".
  await FaceCacheService.addFaceToCache(added);
  expect((await names()).slice(0, 2)).toEqual(["后到", "先来"]);
});

it("loses no change that overlaps another or a list on its way", async () => {
  const [one, other] = [await create("甲"), await create("乙")];
  await server.fail({ path: LIST, delay_ms: 50 });
  // Holds the queue for this list until the late answer is stored, and the changes below are
  // applied to that answer.
  const listing = names();
  const renamed = await updateFace(one.id, { ...details, name: "甲甲" });
  await Promise.all([
    listing,
    FaceCacheService.addFaceToCache(other),
    FaceCacheService.addFaceToCache(other),
    FaceCacheService.updateFaceInCache(renamed),
  ]);
  expect((await names()).slice(0, 2)).toEqual(["乙", "甲甲"]);
  expect((await names()).filter((name) => name === "乙")).toHaveLength(1);
});

it("passes over what is damaged, and shows nobody another's faces", async () => {
  await create("完好");
  const sound = await names();
  // The id of the account is part of the key. This prefix doesn't match the key of the fetch time,
  // which goes on with `_fetched_at`.
  const [key] = GStorage.localCache
    .keys()
    .filter((each) => each.startsWith("cached_user_faces_user"));
  const stored = GStorage.localCache.get<unknown[]>(key!, []);
  await GStorage.localCache.put(key!, [{ name: "残缺" }, ...stored]);
  expect(await names()).toEqual(sound);

  await server.signIn(2);
  await server.fail({ path: LIST, status: 500 });
  // Nothing is kept for account 2, so the failure can't be covered by a list, least of all by that
  // of account 1.
  await expect(names()).rejects.toThrow();
  expect(await names()).not.toContain("完好");
});

it("fetches the usable faces anew after a purchase", async () => {
  await FaceCacheService.getUserAccessibleFaces();
  const { id } = await create("新面孔");
  // Without this, the list read above would count as fresh for an hour and lack the new face.
  await FaceCacheService.expireAccessibleFaces();
  const usable = await FaceCacheService.getUserAccessibleFaces();
  expect(usable.map((face) => face.id)).toContain(id);
});
