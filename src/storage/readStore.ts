import { type IDBPObjectStore, unwrap, wrap } from "idb";

type Store = IDBPObjectStore<unknown, string[], string, IDBTransactionMode>;

/** All of a store, but for what is damaged. */
export async function readStore<T>(store: Store): Promise<Map<string, T>> {
  const keys = (await store.getAllKeys()) as string[];
  // One damaged value spoils the reading of all, so then each is read by itself.
  const values: (T | undefined)[] =
    (await ifSound(unwrap(store).getAll())) ?? (await readValues(store, keys));
  const sound = new Map<string, T>();
  for (const [index, key] of keys.entries())
    if (values[index] !== undefined) sound.set(key, values[index]);
  return sound;
}

/** The values of these keys; undefined where there is none, or a damaged one. */
export function readValues<T>(store: Store, keys: readonly string[]): Promise<(T | undefined)[]> {
  return Promise.all(keys.map((key) => ifSound<T>(unwrap(store).get(key))));
}

/** A request that fails ends neither the others nor their transaction. */
async function ifSound<T>(request: IDBRequest<T>): Promise<T | undefined> {
  request.addEventListener("error", (event) => {
    event.preventDefault();
    event.stopPropagation();
  });
  return wrap(request).catch(() => undefined);
}
