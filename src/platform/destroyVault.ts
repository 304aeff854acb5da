import { secureDatabase } from "./seal";

export async function destroyVault(name: string): Promise<void> {
  await secureDatabase.write(["keys", "entries"], (keys, entries) =>
    Promise.all([keys.delete(name), entries.delete(rangeOf([name]))]),
  );
}

/** The range of a path and all keys below it. Arrays sort after texts and numbers, so `[]` is the upper end. */
export const rangeOf = (path: readonly (string | number)[]) =>
  IDBKeyRange.bound(path, [...path, []]);
