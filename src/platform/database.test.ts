/*
 * Runs `database` on an in-memory IndexedDB and follows one note through upgrades, failing steps,
 * competing versions and pages that are left. The number of steps passed to `database` is the
 * version it asks for, so a shorter or longer list plays an older or newer app.
 */
import "fake-indexeddb/auto";
import { IDBFactory } from "fake-indexeddb";
import type { IDBPDatabase } from "idb";
import { beforeEach, expect, it, vi } from "vitest";
import { bestEffort } from "../kernel/bestEffort";
import { appLifecycle } from "./appLifecycle";
import { type Database, database, type Store, type Upgrade } from "./database";

const page = { documentElement: { dataset: {} as Record<string, string> } };
const reload = vi.fn();

beforeEach(() => {
  // A new factory for each test, since all of them use the name "test" and would otherwise find
  // each other's data and version.
  vi.stubGlobal("indexedDB", new IDBFactory());
  vi.stubGlobal("document", page);
  vi.stubGlobal("location", { reload });
  vi.spyOn(console, "warn").mockImplementation(() => {});
  return () => {
    vi.restoreAllMocks();
    vi.unstubAllGlobals();
  };
});

const begin = (created: IDBPDatabase) => void created.createObjectStore("notes");
/**
 * Adds one mark per run, so the marks in the note count how often the step ran.
 */
const emphasise = async (_: IDBPDatabase, upgrade: Upgrade) => {
  const notes = upgrade.objectStore("notes");
  await notes.put(`${await notes.get("today")}！`, "today");
};
/**
 * Clears the store before it throws, so the note survives only if the whole upgrade is rolled
 * back.
 */
const fail = async (_: IDBPDatabase, upgrade: Upgrade) => {
  await upgrade.objectStore("notes").clear();
  throw new Error("a flaw");
};

const note = (notes: Database, text: string) =>
  notes.write(["notes"], (store) => store.put(text, "today"));
const noted = (notes: Database) => notes.read("notes", (store) => store.get("today"));

/** Stores a note as an earlier version of the app would, and closes the database. */
async function leaveNote() {
  const former = database("test", begin);
  await note(former, "别忘了伞");
  await former.close();
}

it("upgrades stored data from version to version, with each step once", async () => {
  await leaveNote();
  await database("test", begin, emphasise).close();
  // Version 2 already added one mark. Going from 2 to 3 runs just the third step, which makes two.
  expect(await noted(database("test", begin, emphasise, emphasise))).toBe("别忘了伞！！");
});

it("leaves everything as it was when a step fails", async () => {
  await leaveNote();
  await expect(database("test", begin, emphasise, fail).open()).rejects.toThrow();
  // Opening with one step also shows that the version is still 1: a higher one would make this
  // call wait forever.
  expect(await noted(database("test", begin))).toBe("别忘了伞");
});

it("reloads to let a newer version open the database, and can write until then", async () => {
  await leaveNote();
  const older = database("test", begin);
  await older.open();
  const newer = database("test", begin, emphasise);
  // Not awaited here, because it can't finish until `older` is closed below.
  const opening = newer.open();
  await vi.waitFor(() => expect(reload).toHaveBeenCalled());
  await note(older, "别忘了钥匙");
  await older.close();
  await opening;
  expect(await noted(newer)).toBe("别忘了钥匙！");
});

it("shows that a newer version has changed the database, and answers no more calls", async () => {
  await database("test", begin, () => {}).close();
  const answer = vi.fn();
  // Takes both outcomes, so that a rejection would count as an answer too.
  database("test", begin).open().then(answer, answer);
  await vi.waitFor(() => expect(page.documentElement.dataset.cover).toBe("outdated"));
  expect(answer).not.toHaveBeenCalled();
});

/** Keeps a transaction busy for as long as the database answers. */
async function lookOn(notes: Pick<Store<IDBTransactionMode>, "get">): Promise<string> {
  // Each request keeps the transaction alive, so the loop ends only when `get` fails because the
  // transaction is over.
  for (;;) await notes.get("today");
}

it.each<[string, (notes: Database) => Promise<unknown>, string]>([
  ["reads", (notes) => notes.read("notes", lookOn), "别忘了伞"],
  ["writes", (notes) => notes.write(["notes"], lookOn), "别忘了伞"],
  [
    "looks at what it is to change",
    (notes) =>
      notes.change(["notes"], {
        look: lookOn,
        unseen: "别忘了钥匙",
        write: (text, store) => store.put(text, "today"),
      }),
    "别忘了钥匙",
  ],
  [
    "takes everything to a new version",
    () => database("test", begin, (_, upgrade) => lookOn(upgrade.objectStore("notes"))).open(),
    "别忘了伞",
  ],
])("the next page doesn't have to wait for one that is left while it %s", async (_, work, left) => {
  await leaveNote();
  const observe = vi.spyOn(appLifecycle, "observe");
  const get = vi.spyOn(IDBObjectStore.prototype, "get");
  bestEffort(work(database("test", begin)));
  await vi.waitFor(() => expect(get).toHaveBeenCalled());

  // The listeners look at `state` and not at their argument, so it must be set before they are
  // called. It is set back afterwards, or the next page's calls would give up as well.
  appLifecycle.state = "detached";
  for (const [listener] of observe.mock.calls) listener("detached");
  appLifecycle.state = "resumed";
  const next = database("test", begin);
  await vi.waitFor(async () => expect(await noted(next)).toBe(left));
  // A write has to wait for every earlier transaction on the store, even one that only reads, so
  // it proves that the left page holds none.
  await note(next, "带了");
});
