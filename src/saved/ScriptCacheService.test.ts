/*
 * Checks when the kept scripts are used and when the server is asked, also if requests fail or
 * overlap with changes. The tests share the server's projects, the local cache and the clock,
 * which are all reset before each one. Most fill the cache with a first `titles()`, then change
 * something on the server or in the cache and read again. Passing `true` asks for a refresh
 * although the cache is still fresh.
 */
import { beforeEach, expect, it, vi } from "vitest";
import { createProject, deleteProject, getProjects } from "../api/scripts/projects";
import { ScriptModel } from "../api/scripts/ScriptModel";
import { session } from "../api/Session";
import { useTestServer } from "../api/testServer";
import { GStorage } from "../storage/GStorage";
import { ScriptCacheService } from "./ScriptCacheService";

const server = useTestServer({ samples: "people" });
const LIST = "/api/v1/projects/";
const MINUTE_MS = 60_000;

async function titles(forceRefresh = false): Promise<string[]> {
  return (await ScriptCacheService.getUserScripts({ forceRefresh })).map(({ title }) => title);
}

beforeEach(async () => {
  // One test leaves a faked clock behind, so the real one comes back before anything is stored
  // with a time.
  vi.useRealTimers();
  await GStorage.localCache.clear();
  await server.signIn(1);
  for (const { id } of (await getProjects()).items) await deleteProject(id);
});

it("asks the server again after half an hour", async () => {
  await createProject({ title: "一" });
  expect(await titles()).toEqual(["一"]);
  await createProject({ title: "二" });

  vi.useFakeTimers({ toFake: ["Date"], now: Date.now() + 29 * MINUTE_MS });
  expect(await titles()).toEqual(["一"]);
  // `Date.now()` already gives the faked time, so this makes 29 + 2 = 31 minutes since the list
  // was fetched.
  vi.setSystemTime(Date.now() + 2 * MINUTE_MS);
  expect(await titles()).toHaveLength(2);
});

it("doesn't take one script for the whole list", async () => {
  const id = await createProject({ title: "一" });
  await createProject({ title: "二" });
  expect((await ScriptCacheService.getScriptByProjectId(id)).title).toBe("一");
  // One script is cached now, but the list still counts as expired. Otherwise the next read would
  // give "一" alone.
  expect(ScriptCacheService.getCacheStatus()).toMatchObject({ cachedCount: 1, isExpired: true });
  expect(await titles()).toHaveLength(2);
});

it("keeps what it has of a script that can't be fetched, and tries again next time", async () => {
  const id = await createProject({ title: "一" });
  await createProject({ title: "二" });
  await titles();
  // Only the request for this one script fails, while the list itself still arrives.
  await server.fail({ path: `${LIST}${id}/full`, status: 500 });
  expect((await titles(true)).toSorted()).toEqual(["一", "二"]);
  // A refresh that lacks a script doesn't make the list fresh, so the next read tries again.
  expect(ScriptCacheService.getCacheStatus().isExpired).toBe(true);
});

it("fails when there is nothing to show, and never for an empty list", async () => {
  expect(await titles()).toEqual([]);
  const id = await createProject({ title: "一" });
  await server.fail({ path: `${LIST}${id}/full`, status: 500 });
  // The refresh is forced because the empty list has just been fetched. No copy of "一" exists yet,
  // so there is nothing to fall back on.
  await expect(titles(true)).rejects.toMatchObject({ status: 500 });
  await server.fail({ path: LIST, status: 500 });
  await expect(titles(true)).rejects.toMatchObject({ status: 500 });
});

it("loses no change to another, nor to a list that is on its way", async () => {
  const id = await createProject({ title: "一" });
  await createProject({ title: "二" });
  await titles();
  await server.fail({ path: LIST, delay_ms: 50 });
  // The refresh starts first and its answer comes late, so it could overwrite both changes if they
  // didn't wait or weren't applied again.
  const refreshed = titles(true);
  await Promise.all([
    ScriptCacheService.updateScriptInCache(new ScriptModel({ id: "local", title: "三" })),
    ScriptCacheService.removeCachedScript(id),
    refreshed,
  ]);
  // This read isn't forced, so it shows what the refresh and the changes left in the cache. "三"
  // was put only there.
  expect(await titles()).toEqual(["三", "二"]);
});

it("leaves out a damaged entry, and shows one account's scripts to no other", async () => {
  await createProject({ title: "一" });
  await titles();
  const key = `cached_scripts_user_${session.currentUser?.id}`;
  // Puts a text before the sound entry and an empty record after it. Neither may hide the script
  // between them.
  await GStorage.localCache.put(key, ["?", ...GStorage.localCache.get<object[]>(key, []), {}]);
  expect(await titles()).toEqual(["一"]);

  await server.signIn(2);
  expect(ScriptCacheService.getCacheStatus()).toMatchObject({ cachedCount: 0, isExpired: true });
});
