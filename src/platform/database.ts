import { type IDBPDatabase, type IDBPObjectStore, type OpenDBCallbacks, openDB } from "idb";

/**
 * Gives a function that connects to a database, and connects again after the browser has dropped
 * the connection, as phones do to pages in the background.
 */
export function database(
  name: string,
  upgrade: OpenDBCallbacks<unknown>["upgrade"],
  version = 1,
): () => Promise<IDBPDatabase> {
  let connection: Promise<IDBPDatabase> | undefined;

  function forget() {
    connection = undefined;
  }

  async function open() {
    try {
      return await openDB(name, version, {
        upgrade,
        // A newer version of the app, in another tab, waits until this one lets go.
        blocking(_current, _next, event) {
          (event.target as IDBDatabase).close();
          forget();
        },
        terminated: forget,
      });
    } catch (error) {
      forget();
      throw error;
    }
  }

  return () => (connection ??= open());
}

type Store<Mode extends IDBTransactionMode> = IDBPObjectStore<unknown, [string], string, Mode>;

/**
 * Does something in a transaction of its own, which ends without waiting until the page has heard of it. A page
 * that is being closed never does: what it writes would get lost. Some browsers also keep such a page for a
 * while, and the next one would wait for all that is still open there.
 */
export async function inOneGo<Result, Mode extends IDBTransactionMode>(
  connection: IDBPDatabase,
  name: string,
  mode: Mode,
  work: (store: Store<Mode>) => Promise<Result>,
): Promise<Result> {
  const { store, done } = connection.transaction(name, mode);
  const working = work(store);
  store.transaction.commit();
  const [result] = await Promise.all([working, done]);
  return result;
}
