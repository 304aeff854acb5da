// oxlint-disable-next-line import/no-unassigned-import
import "fake-indexeddb/auto";
import { IDBFactory, IDBObjectStore } from "fake-indexeddb";
import { openDB } from "idb";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { openBoxes } from "./openBoxes";

const never = () => false;
/**
 * Uses the same database name each time, so a second call within a test shows what the first one
 * stored.
 */
const open = () => openBoxes("test", { cats: never, dogs: never });

beforeEach(() => {
  // A new factory holds no databases, so nothing carries over from one test to the next.
  vi.stubGlobal("indexedDB", new IDBFactory());
  vi.spyOn(console, "warn").mockImplementation(() => {});
});

afterEach(() => {
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
});

test("a box comes back as it was left", async () => {
  const { cats, dogs } = await open();
  void dogs.put("gone", 1);
  void dogs.clear();
  void cats.put("changed", "old");
  void cats.put("changed", { lives: [9] });
  void cats.put("deleted", 1);
  void cats.put("deleted", 2);
  void cats.put("none", null);
  // The writes above aren't awaited. Waiting for the last one of each box is enough only if a box
  // finishes its writes in the order of the calls.
  await Promise.all([cats.delete("deleted"), dogs.put("kept", true)]);

  const again = await open();
  expect(again.cats.keys()).toEqual(["changed", "none"]);
  expect(again.cats.get("changed")).toEqual({ lives: [9] });
  // A stored null is a value of its own, so the fallback isn't used.
  expect(again.cats.get("none", "fallback")).toBeNull();
  expect(again.dogs.keys()).toEqual(["kept"]);
});

test("a failed write is reported and holds up no later one", async () => {
  const { cats } = await open();
  // Only the first write fails; the second one reaches the real method again.
  vi.spyOn(IDBObjectStore.prototype, "add").mockImplementationOnce(() => {
    throw new DOMException("full", "QuotaExceededError");
  });
  const failed = cats.put("a", 1);
  const later = cats.put("b", 2);

  await expect(failed).rejects.toThrow("full");
  await later;
  // The failed value still shows in the open box, but the next line finds that it was never
  // stored.
  expect(cats.get("a")).toBe(1);
  expect((await open()).cats.keys()).toEqual(["b"]);
});

test("an unreadable frame is skipped", async () => {
  const { cats } = await open();
  await cats.put("damaged", 1);
  await cats.put("sound", 2);

  // Kept before the spy replaces it, so that the mock can still read the sound frames.
  const get = IDBObjectStore.prototype.get;
  // Reading everything at once fails, which leaves only reading the frames one by one.
  vi.spyOn(IDBObjectStore.prototype, "getAll").mockImplementation(() => {
    throw new DOMException("lost", "DataError");
  });
  vi.spyOn(IDBObjectStore.prototype, "get").mockImplementation(function (this: IDBObjectStore, id) {
    // Id 1 belongs to the first write, "damaged".
    if (id === 1) throw new DOMException("lost", "DataError");
    return get.call(this, id);
  });
  expect((await open()).cats.keys()).toEqual(["sound"]);
});

test("a damaged box is set aside; the others stay", async () => {
  // Creates a store for dogs but none for cats, so only the box for cats lacks its place.
  const damaged = await openDB("test", 1, {
    upgrade: (database) =>
      void database.createObjectStore("dogs", { keyPath: "id", autoIncrement: true }),
  });
  await damaged.add("dogs", { key: "name", value: "Rex" });
  // An open connection could block a later upgrade or deletion of the database.
  damaged.close();

  await (await open()).cats.put("name", "Tom");
  const { cats, dogs } = await open();
  expect(cats.get("name")).toBe("Tom");
  expect(dogs.get("name")).toBe("Rex");
});

test("a database that can't be opened is replaced", async () => {
  // IndexedDB refuses to open a database with a lower version than the stored one, here 99.
  (await openDB("test", 99)).close();

  await (await open()).cats.put("name", "Tom");
  expect((await open()).cats.get("name")).toBe("Tom");
});

test("without any database the boxes work in memory", async () => {
  vi.stubGlobal("indexedDB", undefined);
  const { cats } = await open();
  // The write must resolve although there is nowhere to store it. The box isn't opened again, as
  // its values live only in memory.
  await cats.put("name", "Tom");
  expect(cats.get("name")).toBe("Tom");
});
