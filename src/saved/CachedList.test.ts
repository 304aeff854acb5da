/*
 * Checks the lists kept on the device against a test server: what they show during a load, after a
 * failed one and after a change of account. The tests share the signed-in account, the server's
 * projects and the local cache, so each starts by emptying the last two. Most go through
 * `keptScripts`, and the last builds a list of its own to control when its answer comes.
 */
import { autorun } from "mobx";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { createFace } from "../api/faces";
import { deleteProject, type Project, unsavedScript } from "../api/scripts/projects";
import { saveScript } from "../api/scripts/saveScript";
import { ScriptModel } from "../api/scripts/ScriptModel";
import { decided } from "../api/testDecision";
import { useTestServer } from "../api/testServer";
import type { RecordReader } from "../kernel/RecordReader";
import { GStorage } from "../storage/GStorage";
import { keepOwnFace, ownFaces, usableFaces } from "./faceLists";
import { CachedList } from "./CachedList";
import { keptScripts } from "./keptScripts";

const server = useTestServer({ samples: "people" });
const LIST = "/api/v1/projects/";

const titlesIn = (items: readonly Project[]) => items.map(({ title }) => title);
const titles = async () => titlesIn(await keptScripts.load());

async function create(title: string): Promise<string> {
  server.pass(1);
  const id = crypto.randomUUID();
  await saveScript(new ScriptModel({ id, title }), unsavedScript(id), id);
  return id;
}

beforeEach(async () => {
  // Only `Date` is faked, so real timers, and with them delayed answers, still run.
  vi.useFakeTimers({ toFake: ["Date"] });
  await server.signIn(1);
  for (const { id } of await keptScripts.load()) await deleteProject(id, decided());
  // This comes last because the load above has just written to the cache.
  await GStorage.localCache.clear();
});
afterEach(() => vi.useRealTimers());

it("shows the cached list while the newest one is loading", async () => {
  await create("一");
  await titles();
  await create("二");
  // Not awaited yet, so that the next line sees the list while the request is on its way.
  const loading = titles();
  expect(titlesIn(keptScripts.items)).toEqual(["一"]);
  expect(await loading).toEqual(["二", "一"]);
});

it("gives cached records back unchanged", async () => {
  await create("一");
  // `load` returns what was fetched, while `items` reads it back from storage, so being equal
  // means that storing loses nothing.
  expect(await keptScripts.load()).toEqual(keptScripts.items);
  const details = { name: "小渔", description: "", tags: ["现代"], imageUrls: [] };
  const face = await createFace(details, "face");
  await keepOwnFace(face);
  expect(usableFaces.items).toEqual([face]);
  expect(await ownFaces.load()).toEqual([face]);
});

it("gives the cached list when the server fails, unless there is none", async () => {
  // The cache is still empty here, so the failure reaches the caller. Further down, the same
  // failure gives the one cached title.
  await server.fail({ path: LIST, status: 500 });
  await expect(titles()).rejects.toMatchObject({ status: 500 });
  await create("一");
  await titles();
  await server.fail({ path: LIST, status: 500 });
  expect(await titles()).toEqual(["一"]);
});

it("loses no change that is made while the list is loading", async () => {
  await create("一");
  await create("二");
  const [second, first] = await keptScripts.load();
  await server.fail({ path: LIST, delay_ms: 50 });
  // The load enters the queue before both changes, which have to wait for its answer. If they ran
  // at once, the late answer would bring back "一" and "二".
  const refreshing = titles();
  await Promise.all([
    keptScripts.put({ ...first!, title: "一改" }),
    keptScripts.remove(second!.id),
  ]);
  await refreshing;
  expect(titlesIn(keptScripts.items)).toEqual(["一改"]);
});

it("shows each account its own list, and views follow it", async () => {
  await create("一");
  const seen: string[][] = [];
  const stop = autorun(() => seen.push(titlesIn(keptScripts.items)));
  await titles();
  await server.signIn(2);
  expect(keptScripts.items).toEqual([]);
  await server.signIn(1);
  stop();
  // Only the first and last views count, since the number of views in between doesn't matter.
  expect(seen.at(0)).toEqual([]);
  expect(seen.at(-1)).toEqual(["一"]);
});

const readItem = (record: RecordReader) => ({ id: record.text("id") });

it("rejects an answer that is for the former account", async () => {
  // `load` notes account 1 as the owner while this sign-in is still running. By the time the
  // answer comes, account 2 is signed in.
  const answer = server.signIn(2).then(() => [{ id: "1" }]);
  const list = new CachedList({ key: "cached_notes", fetch: () => answer, readItem });
  await expect(list.load()).rejects.toThrow("账号已切换");
  expect(list.items).toEqual([]);
});
