import type { Database } from "../platform/database";

/** Deletes the values that the browser can no longer read. A single one makes reading all values fail. */
export async function dropDamaged(database: Database, stores: readonly string[]): Promise<void> {
  for (const name of stores) {
    for (const key of await database.read(name, (store) => store.getAllKeys())) {
      await database
        .read(name, (store) => store.get(key))
        .catch(() => database.write([name], (store) => store.delete(key)));
    }
  }
}
