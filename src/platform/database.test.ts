import "fake-indexeddb/auto";
import { IDBFactory } from "fake-indexeddb";
import type { IDBPDatabase } from "idb";
import { beforeEach, expect, it, vi } from "vitest";
import { database, type Upgrade } from "./database";

const page = { documentElement: { dataset: {} as Record<string, string> } };
const reload = vi.fn();

beforeEach(() => {
  vi.stubGlobal("indexedDB", new IDBFactory());
  vi.stubGlobal("document", page);
  vi.stubGlobal("location", { reload });
  vi.spyOn(console, "warn").mockImplementation(() => {});
  return () => vi.unstubAllGlobals();
});

const begin = (created: IDBPDatabase) => void created.createObjectStore("notes");
const emphasise = async (_: IDBPDatabase, upgrade: Upgrade) => {
  const notes = upgrade.objectStore("notes");
  await notes.put(`${await notes.get("today")}！`, "today");
};
const fail = async (_: IDBPDatabase, upgrade: Upgrade) => {
  await upgrade.objectStore("notes").clear();
  throw new Error("a flaw");
};

/** What an earlier version of the app has left, before somebody closed it. */
async function leaveNote() {
  const former = await database("test", begin)();
  await former.put("notes", "别忘了伞", "today");
  former.close();
}

it("takes what is kept from one version to the next, each step once", async () => {
  await leaveNote();
  (await database("test", begin, emphasise)()).close();
  const latest = await database("test", begin, emphasise, emphasise)();
  expect(await latest.get("notes", "today")).toBe("别忘了伞！！");
});

it("leaves everything as it was when a step fails", async () => {
  await leaveNote();
  await expect(database("test", begin, emphasise, fail)()).rejects.toThrow();
  expect(await (await database("test", begin)()).get("notes", "today")).toBe("别忘了伞");
});

it("lets a newer version in by a reload, and writes until the page is gone", async () => {
  await leaveNote();
  const older = await database("test", begin)();
  const newer = database("test", begin, emphasise)();
  await vi.waitFor(() => expect(reload).toHaveBeenCalled());
  await older.put("notes", "别忘了钥匙", "today");
  older.close();
  expect(await (await newer).get("notes", "today")).toBe("别忘了钥匙！");
});

it("says that there is a newer version, and takes nothing that it wouldn't find", async () => {
  (await database("test", begin, () => {})()).close();
  const answer = vi.fn();
  database("test", begin)().then(answer, answer);
  await vi.waitFor(() => expect(page.documentElement.dataset.cover).toBe("outdated"));
  expect(answer).not.toHaveBeenCalled();
});
