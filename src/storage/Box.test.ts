/*
 * Runs boxes against an in-memory IndexedDB, with one Box object for each simulated tab. `open`
 * gives a new box over the same database, so opening again shows what was really stored, while a
 * box that is already open shows what it holds in memory. Failures are staged by replacing methods
 * on the IndexedDB prototypes, and a closing page by setting `appLifecycle.state` to "detached". A
 * test that does so must set it back to "resumed" itself, since the clean-up restores mocks and
 * globals but not that state.
 */
import "fake-indexeddb/auto";
import { IDBFactory, IDBObjectStore, IDBTransaction } from "fake-indexeddb";
import { beforeEach, expect, test, vi } from "vitest";
import { appLifecycle } from "../platform/appLifecycle";
import { Box } from "./Box";
import { openBoxes } from "./openBoxes";

const reload = vi.fn();

// The new factory starts each test without databases. Vitest calls the returned function after the
// test, so a spoilt method can't reach the next one.
beforeEach(() => {
  vi.stubGlobal("indexedDB", new IDBFactory());
  vi.stubGlobal("location", { reload });
  vi.spyOn(console, "warn").mockImplementation(() => {});
  return () => {
    vi.restoreAllMocks();
    vi.unstubAllGlobals();
  };
});

/** Opens the box like another tab of the app, or like a later start. */
async function open(): Promise<Box> {
  const box = new Box("cats");
  await openBoxes("test", [box, new Box("dogs")]);
  return box;
}

/** Makes some database requests fail as in a browser: later, and aborting their transaction. */
function spoil(method: "get" | "getAll" | "put", isSpoilt: (argument: unknown) => boolean) {
  const sound: (...args: any[]) => unknown = IDBObjectStore.prototype[method];
  vi.spyOn(IDBObjectStore.prototype, method).mockImplementation(function (this: any, ...args: any) {
    if (!isSpoilt(args[0])) return sound.apply(this, args);
    // The error is thrown only when the queued operation runs, so the caller gets a request first
    // and the failure afterwards, as `lose` fails inside the transaction.
    return this.transaction["_execRequestAsync"]({ source: this, operation: lose });
  });
}

function lose() {
  throw new DOMException("lost", "DataError");
}

/** Makes a value unreadable until it is deleted. Reading all values at once fails as well. */
function damage(key: IDBValidKey) {
  let isThere = true;
  spoil("get", (asked) => isThere && asked === key);
  spoil("getAll", () => isThere);
  const remove = IDBObjectStore.prototype.delete;
  vi.spyOn(IDBObjectStore.prototype, "delete").mockImplementation(function (
    this: IDBObjectStore,
    deleted,
  ) {
    // Once the key has been deleted this stays false, and both spoilt methods work again.
    isThere &&= deleted !== key;
    return remove.call(this, deleted);
  });
}

function refuseToOpen(refused: string, times = Infinity) {
  const sound = IDBFactory.prototype.open;
  return vi.spyOn(IDBFactory.prototype, "open").mockImplementation(function (
    this: IDBFactory,
    name,
    version,
  ) {
    // The name is compared first, so opening other databases uses up no refusal. With `times` at 1
    // the first call is refused and leaves 0, and the second goes through; Infinity never runs
    // out.
    if (name !== refused || times-- <= 0) return sound.call(this, name, version);
    // Aborting the upgrade makes the request fail with a real error event. It also undoes the
    // creation of "none", so the next refusal gets an upgrade to abort again.
    const request = sound.call(this, "none");
    request.addEventListener("upgradeneeded", () => request.transaction!.abort());
    return request;
  });
}

/** Lets promises settle, but no answer of the database arrive. */
async function passPromises() {
  for (let turn = 0; turn < 100; turn++) await Promise.resolve();
}

test("a closing page, which hears no answer any more, still stores its last change", async () => {
  const box = await open();
  appLifecycle.state = "detached";
  spoil("get", () => true);
  // Nothing is stored yet, so the edit turns the default 9 into 8 from memory, before the store is
  // asked. That 8 is what gets written when the reading fails.
  await box.change<number>("lives", (lives = 9) => lives - 1).catch(() => {});
  appLifecycle.state = "resumed";
  // `get` is still spoilt here, but a box loads its values with `getAll`.
  expect((await open()).get("lives")).toBe(8);
});

test("code that waits for a change to be stored goes on when the page closes", async () => {
  const box = await open();
  // The spy must be in place before the change begins, as the test later calls the listeners it
  // has recorded.
  const observe = vi.spyOn(appLifecycle, "observe");
  const saved = vi.fn();
  void box
    .change<number>("lives", (lives = 9) => lives - 1)
    .then(() => box.put("name", "Tom").then(saved));
  await passPromises();
  expect(saved).not.toHaveBeenCalled();
  appLifecycle.state = "detached";
  for (const [listener] of observe.mock.calls) listener("detached");
  await passPromises();
  expect(saved).toHaveBeenCalled();
  appLifecycle.state = "resumed";
  expect((await open()).keys()).toEqual(["lives", "name"]);
});

test("writes that are lost while the page is left come back, unless another tab wrote since", async () => {
  const [box, other] = [await open(), await open()];
  await box.put("toy", "ball");
  const { abort } = IDBTransaction.prototype;
  // Every commit now aborts its transaction instead, so the three writes below never reach the
  // database.
  const commit = vi.spyOn(IDBTransaction.prototype, "commit").mockImplementation(abort);
  appLifecycle.state = "detached";
  void box.put("name", "To");
  // Each lost write is kept with the value it replaced: nothing for "To", and "To" for "Tom". They
  // must therefore be replayed in this order, or the second wouldn't match. The one for "toy"
  // expects "ball", finds "string" and is dropped.
  void box.put("name", "Tom");
  void box.put("toy", "mouse");
  await passPromises();
  appLifecycle.state = "resumed";
  commit.mockRestore();

  await other.put("toy", "string");
  // This start writes the lost values back without waiting for them; the next one shows that they
  // were stored.
  await open();
  const again = await open();
  expect([again.get("name"), again.get("toy")]).toEqual(["Tom", "string"]);
});

test("other tabs hear of a closing page's last change, though it can't tell them any more", async () => {
  const [box, other] = [await open(), await open()];
  const tell = vi.spyOn(BroadcastChannel.prototype, "postMessage").mockImplementation(() => {});
  appLifecycle.state = "detached";
  void box.put("name", "Tom");
  await passPromises();
  appLifecycle.state = "resumed";
  // Must come before the next start, since that start is what posts the changed keys to the other
  // tabs.
  tell.mockRestore();

  await open();
  await vi.waitFor(() => expect(other.get("name")).toBe("Tom"));
});

test("only a write changes a stored value", async () => {
  const box = await open();
  const given = { tags: ["a"] };
  // Needs no await: the value is turned into JSON and shown within the call itself, so the two
  // pushes below only touch copies.
  void box.put("post", given);
  given.tags.push("b");
  box.get<typeof given>("post")?.tags.push("c");
  expect(box.get("post")).toEqual({ tags: ["a"] });
});

test("a box comes back as it was left", async () => {
  const box = await open();
  void box.put("changed", "old");
  void box.put("changed", { lives: [9] });
  void box.put("deleted", 1);
  void box.put("none", null);
  await box.delete("deleted");

  const again = await open();
  expect(again.keys()).toEqual(["changed", "none"]);
  expect(again.get("changed")).toEqual({ lives: [9] });
  // null is stored as the text "null", so it counts as a value and the fallback isn't used.
  expect(again.get("none", "fallback")).toBeNull();
});

test("a watcher hears of each new value of its key, from whichever tab", async () => {
  const [here, there] = [await open(), await open()];
  const heard: unknown[] = [];
  const stop = here.watch("accepted", (value) => heard.push(value));
  await here.put("accepted", true);
  await here.put("other", 1);
  await there.put("accepted", false);
  await vi.waitFor(() => expect(heard).toEqual([true, false]));
  await there.clear();
  await vi.waitFor(() => expect(heard).toEqual([true, false, undefined]));
  stop();
  await here.put("accepted", true);
  expect(heard).toHaveLength(3);
});

test("changes made in two tabs at once all last", async () => {
  const tabs = [await open(), await open()];
  const names = ["Mia", "Tom", "Leo", "Ida", "Kai", "Zoe"];
  await Promise.all(
    names.map((name, index) =>
      tabs[index % 2]!.change<string[]>("names", (others = []) => [...others, name]),
    ),
  );

  for (const tab of tabs)
    await vi.waitFor(() =>
      expect(tab.get<string[]>("names")?.toSorted()).toEqual(names.toSorted()),
    );
  await tabs[0]!.delete("names");
  // The second tab may still show "names" at this point; its own write must not bring the deleted
  // key back.
  await tabs[1]!.put("other", 1);
  await vi.waitFor(() => expect(tabs[1]!.keys()).toEqual(["other"]));
  expect((await open()).keys()).toEqual(["other"]);
});

test("a failed write is reported, holds until the page closes, and holds up no later one", async () => {
  const box = await open();
  // The store receives JSON, so the text to match includes the quotation marks.
  spoil("put", (text) => text === '"too much"');
  const failed = box.put("a", "too much");
  const later = box.put("b", 2);

  await expect(failed).rejects.toThrow();
  await later;
  // The failed value stays in memory only, which is why the new box below has just "b".
  expect(box.get("a")).toBe("too much");
  expect((await open()).keys()).toEqual(["b"]);
});

test("a damaged value is lost alone, and can be written anew", async () => {
  const box = await open();
  await box.put("damaged", 1);
  await box.put("sound", 2);
  damage("damaged");

  const again = await open();
  expect(again.keys()).toEqual(["sound"]);
  // Loading has deleted the damaged entry, so the edit gets undefined and gives "new".
  await again.change("damaged", (value) => value ?? "new");
  expect((await open()).get("damaged")).toBe("new");
});

test("values written while the database can't be opened are there once it can be", async () => {
  const former = await open();
  await former.put("name", "Tom");
  await former.put("toys", [{ id: "ball" }, { id: "mouse" }]);

  const opening = refuseToOpen("test");
  for (const day of ["Monday", "Tuesday"]) {
    const box = await open();
    await box.change<string[]>("days", (days = []) => [...days, day]);
    await box.put("toys", [{ id: "string" }, { id: "mouse" }]);
    await box.put("name", "Leo");
  }
  opening.mockRestore();

  const again = await open();
  await vi.waitFor(() => expect(again.get("days")).toEqual(["Monday", "Tuesday"]));
  // Lists are joined by id: "string" is added in front, and "mouse" isn't doubled. For a plain
  // value like the name, the one from the former database wins over "Leo".
  expect(again.get("toys")).toEqual([{ id: "string" }, { id: "ball" }, { id: "mouse" }]);
  expect(again.get("name")).toBe("Tom");
  // A tab that still uses the spare database reloads.
  await vi.waitFor(() => expect(reload).toHaveBeenCalled());
});

test("a new phone whose database can't be opened at first gets one all the same", async () => {
  refuseToOpen("test", 1);
  await (await open()).put("name", "Tom");
  expect((await open()).get("name")).toBe("Tom");
  // Neither the aborted "none" nor any other database may be left beside "test".
  expect(await indexedDB.databases()).toEqual([{ name: "test", version: 2 }]);
});

test("without any database the box works in memory", async () => {
  vi.stubGlobal("indexedDB", undefined);
  const box = await open();
  await box.change("name", () => "Leo");
  expect(box.get("name")).toBe("Leo");
});
