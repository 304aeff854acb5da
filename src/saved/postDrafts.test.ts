/*
 * Tests drafts on an in-memory IndexedDB: how save tells a new draft from a new version of one,
 * and what an editor with an outdated version may remove. Each test starts with an empty local
 * cache.
 */
import "fake-indexeddb/auto";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { GStorage } from "../storage/GStorage";
import { postDrafts } from "./postDrafts";
import { decided } from "../api/testDecision";

beforeEach(async () => {
  // Only Date is faked, since the fake IndexedDB needs real timers to finish its work.
  vi.useFakeTimers({ toFake: ["Date"] });
  await GStorage.init().catch(() => {});
  await GStorage.localCache.clear();
});

afterEach(() => vi.useRealTimers());

const titles = () => postDrafts.latestFirst().map((draft) => draft.title);

test("drafts saved in the same millisecond are two, and one saved again stays one", async () => {
  // uniqueTime gives the second save a later time even while the clock stands still, so "二" comes
  // first.
  const [first] = await Promise.all(["一", "二"].map((title) => postDrafts.save({ title })));
  expect(titles()).toEqual(["二", "一"]);
  const { created_at } = postDrafts.latestFirst()[1]!;

  vi.setSystemTime(Date.now() + 1000);
  await postDrafts.save({ title: "一改" }, [first!]);
  expect(titles()).toEqual(["一改", "二"]);
  const [changed] = postDrafts.latestFirst();
  expect(changed).toMatchObject({ id: first!.id, created_at });
  expect(changed?.updated_at).not.toBe(created_at);

  await postDrafts.delete(first!.id, decided());
  expect(titles()).toEqual(["二"]);
});

test("an editor neither replaces nor deletes a version that it hasn't seen", async () => {
  const seen = await postDrafts.save({ title: "旧" });
  await postDrafts.save({ title: "新" }, [seen]);
  // The stored draft has the same id but a newer updated_at, so letGo leaves it.
  await postDrafts.letGo([seen]);
  // No stored version matches `seen`, so this becomes a second draft with an id of its own.
  await postDrafts.save({ title: "旧改" }, [seen]);
  expect(titles()).toEqual(["旧改", "新"]);
});
