import { type IDBPDatabase, type OpenDBCallbacks, openDB } from "idb";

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
