/*
 * Checks whose items a list shows, and what is left of them after a restart of the app. A restart
 * loads the modules anew over the same fake IndexedDB, so that only stored items come back.
 * Accounts change by setting the session's user directly, without a server.
 */
import "fake-indexeddb/auto";
import { autorun, runInAction } from "mobx";
import { beforeEach, expect, test, vi } from "vitest";
import type { RecordReader } from "../kernel/RecordReader";

// The session is observable, so that a view reading the list runs again when the account changes.
// MobX is imported inside because Vitest moves this call above the imports.
vi.mock("../api/Session", async () => {
  const { observable } = await import("mobx");
  return { session: observable({ currentUser: undefined }) };
});

function readCat(record: RecordReader) {
  const name = record.filledText("name");
  if (!name) throw new TypeError("A cat without a name");
  return { name };
}

const KEY = "cached_cats";

/** A fresh start of the app on the same device. */
async function start() {
  vi.resetModules();
  const { GStorage } = await import("../storage/GStorage");
  const { OwnedList } = await import("./OwnedList");
  const { session } = await import("../api/Session");
  await GStorage.init();
  const signIn = (id?: string) =>
    runInAction(() => Object.assign(session, { currentUser: id && { id } }));
  // Each start begins as a guest, whoever was signed in before.
  signIn();

  const cats = new OwnedList(KEY, readCat);
  return {
    box: GStorage.localCache,
    cats,
    names: () => cats.read().map((cat) => cat.name),
    add: (name: string) => cats.change((all) => [...all, { name }]),
    signIn,
  };
}

beforeEach(async () => (await start()).box.clear());

test("overlapping changes all last, and only their owner sees them", async () => {
  const before = await start();
  before.signIn("1");
  // Each change has to build on the result of the one before. If all three began with the empty
  // list, only one name would be left.
  await Promise.all(["Mia", "Tom", "Leo"].map(before.add));

  const { names, signIn } = await start();
  expect(names()).toEqual([]);
  signIn("2");
  expect(names()).toEqual([]);
  signIn("1");
  expect(names()).toEqual(["Mia", "Tom", "Leo"]);
});

test("the first account to read a guest's list keeps it", async () => {
  const before = await start();
  await before.add("Mia");
  // With an owner who isn't signed in, the change touches only that account's key, so "Mia" stays
  // in the guest's list.
  await before.cats.change((all) => [...all, { name: "Tom" }], "1");
  before.signIn("1");
  expect(before.names()).toEqual(["Tom", "Mia"]);
  // The read above only schedules the move of "Mia" to the account. Awaiting a later write gives
  // the move time to be stored before the restart.
  await before.box.put("written after it", 1);

  const { names, signIn } = await start();
  expect(names()).toEqual([]);
  signIn("2");
  expect(names()).toEqual([]);
  signIn("1");
  expect(names()).toEqual(["Tom", "Mia"]);
});

test("damaged items are skipped, but stay stored", async () => {
  const { box, names, add } = await start();
  // The misspelt key makes `readCat` throw, and 5 isn't a record at all.
  await box.put(KEY, [{ name: "Mia" }, { nmae: "Tom" }, 5]);
  expect(names()).toEqual(["Mia"]);
  await add("Leo");
  // A change writes the readable items first and puts the unreadable ones after them.
  expect(box.get(KEY)).toEqual([{ name: "Mia" }, { name: "Leo" }, { nmae: "Tom" }, 5]);

  // Here the whole stored value is damaged. It counts as a list with one unreadable item.
  await box.put(KEY, '[{"name":"Mi');
  await add("Leo");
  expect(names()).toEqual(["Leo"]);
  expect(box.get(KEY)).toEqual([{ name: "Leo" }, '[{"name":"Mi']);
});

test("a view follows the list and the account", async () => {
  const { names, add, signIn } = await start();
  const seen: string[][] = [];
  const stop = autorun(() => seen.push(names()));
  signIn("1");
  await add("Mia");
  signIn();
  stop();
  // The four runs are the first one, the sign-in, the added cat and the sign-out.
  expect(seen).toEqual([[], [], ["Mia"], []]);
});
