import { type IDBPDatabase, openDB } from "idb";

/**
 * Gives a function that connects to a database, and connects again after the browser has dropped
 * the connection, as phones do to pages in the background.
 */
export function database(
  name: string,
  stores: Record<string, IDBObjectStoreParameters>,
): () => Promise<IDBPDatabase> {
  let connection: Promise<IDBPDatabase> | undefined;

  function forget() {
    connection = undefined;
  }

  async function open() {
    try {
      return await openDB(name, 1, {
        upgrade(created) {
          for (const [store, options] of Object.entries(stores))
            created.createObjectStore(store, options);
        },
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
