import type { IDBPDatabase } from "idb";

/** Deletes the values that the browser has lost: each spoils whatever transaction comes upon it. */
export async function dropDamaged(
  database: IDBPDatabase,
  stores: Iterable<string> = database.objectStoreNames,
): Promise<void> {
  for (const name of stores) {
    for (const key of await database.getAllKeys(name)) {
      const { store, done } = database.transaction(name);
      await Promise.all([store.get(key), done]).catch(() => database.delete(name, key));
    }
  }
}
