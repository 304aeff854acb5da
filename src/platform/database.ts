import { type IDBPDatabase, type IDBPObjectStore, type IDBPTransaction, openDB } from "idb";
import { bestEffort } from "../kernel/bestEffort";

export type Upgrade = IDBPTransaction<unknown, string[], "versionchange">;

/** Takes what a database holds from one version to the next; the first begins with nothing. */
type Step = (database: IDBPDatabase, upgrade: Upgrade) => unknown;

/**
 * Gives a function that connects to a database, and connects again after the browser has dropped
 * the connection, as phones do to pages in the background.
 *
 * Whoever changes the form of what is kept adds a step, and leaves the others as they are: a phone may come
 * with data of any age.
 */
export function database(name: string, ...steps: readonly Step[]): () => Promise<IDBPDatabase> {
  let connection: Promise<IDBPDatabase> | undefined;

  function forget() {
    connection = undefined;
  }

  async function open() {
    try {
      return await openDB(name, steps.length, {
        upgrade(created, from, _, upgrade) {
          bestEffort(upgrade.done);
          bestEffort(takeAll(steps.slice(from), created, upgrade));
        },
        // A newer version of the app, in another tab, waits until this one lets go. Until the page is closed it
        // can still write, so nothing that somebody has typed here gets lost.
        blocking: () => location.reload(),
        terminated: forget,
      });
    } catch (error) {
      forget();
      if (isNewer(error)) return giveWay();
      throw error;
    }
  }

  return () => (connection ??= open());
}

/** Should one fail, the database stays as it was. */
async function takeAll(steps: readonly Step[], created: IDBPDatabase, upgrade: Upgrade) {
  try {
    for (const step of steps) await step(created, upgrade);
  } catch (error) {
    console.warn("The database stays as it was, since a step failed", error);
    upgrade.abort();
  }
}

const isNewer = (error: unknown) => error instanceof DOMException && error.name === "VersionError";

/**
 * What a newer version of the app keeps is not for this one. The page says so, and offers to be loaded anew.
 * Whoever asked for the database waits until then: elsewhere, nobody would look for what they write.
 */
function giveWay(): Promise<never> {
  document.documentElement.dataset.cover = "outdated";
  return new Promise(() => {});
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
