import { secureDatabase } from "./seal";

/** Deletes all that is in a vault. Without its key, what another tab still writes can never be read. */
export async function destroyVault(name: string): Promise<void> {
  await secureDatabase.write(["keys", "entries"], (keys, entries) =>
    Promise.all([keys.delete(name), entries.delete(rangeOf([name]))]),
  );
}

/**
 * All below a path. In the order of IndexedDB keys an array comes after any text or number, so `[]` is the upper
 * end.
 */
export const rangeOf = (path: readonly (string | number)[]) =>
  IDBKeyRange.bound(path, [...path, []]);
