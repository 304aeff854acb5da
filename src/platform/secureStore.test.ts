/*
 * Runs the secure store on an imitated IndexedDB, to check that tabs agree on one key and that
 * entries are encrypted and bound to their names. Each test begins with an empty database, while
 * `start` gives a new copy of the modules on the same data.
 */
import "fake-indexeddb/auto";
import { IDBFactory } from "fake-indexeddb";
import { openDB } from "idb";
import { beforeEach, expect, test, vi } from "vitest";

/** Imitates a new start of the app. */
async function start() {
  vi.resetModules();
  return (await import("./secureStore")).secureStore;
}

beforeEach(() => void vi.stubGlobal("indexedDB", new IDBFactory()));

test("tabs that start together share one key, and only ciphertext is stored", async () => {
  // Two copies of the modules act as two tabs. Neither finds a key at first, so both may create
  // one, and a value sealed with the losing key would be unreadable later.
  const [one, other] = [await start(), await start()];
  await Promise.all([one.write("token", "secret"), other.write("pin", "1234")]);

  const later = await start();
  expect(await later.read("token")).toBe("secret");
  expect(await later.read("pin")).toBe("1234");

  const entry = await (await openDB("secure")).get("entries", "token");
  expect(new TextDecoder().decode(entry.sealed)).not.toContain("secret");
});

test("an entry that can't be decrypted reads as none", async () => {
  const store = await start();
  await store.write("token", "secret");
  const database = await openDB("secure");
  // The copy is intact, but its name was part of the encryption, so decrypting it as "moved"
  // fails.
  await database.put("entries", await database.get("entries", "token"), "moved");
  expect(await store.read("moved")).toBeUndefined();
});
