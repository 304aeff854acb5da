import { type IDBPDatabase, type IDBPObjectStore, type IDBPTransaction, openDB } from "idb";
import { bestEffort } from "../kernel/bestEffort";
import { appLifecycle } from "./appLifecycle";

export type Upgrade = IDBPTransaction<unknown, string[], "versionchange">;

/** Upgrades a database by one version. A new database goes through all steps. */
type Step = (database: IDBPDatabase, upgrade: Upgrade) => unknown;

export type Store<Mode extends IDBTransactionMode = "readwrite"> = IDBPObjectStore<
  unknown,
  string[],
  string,
  Mode
>;

interface Change<Seen> {
  look(...stores: Store[]): Promise<Seen>;
  /** Replaces the answer of `look` if the page is left before it comes. */
  readonly unseen: Seen;
  write(seen: Seen, ...stores: Store[]): Promise<unknown>;
}

export type Database = ReturnType<typeof database>;

/**
 * Always open databases with this function. Otherwise a page that was left could block the next one.
 *
 * To change the form of stored data, add a step and leave the others as they are: a phone may have data of
 * any age.
 */
export function database(name: string, ...steps: readonly Step[]) {
  let connection: Promise<IDBPDatabase> | undefined;

  /** Connects, unless there is a connection already. Phones may drop it in the background. */
  const connect = () => (connection ??= open());

  function forget() {
    connection = undefined;
  }

  async function open() {
    try {
      return await openDB(name, steps.length || undefined, {
        upgrade(created, from, _, upgrade) {
          bestEffort(upgrade.done);
          bestEffort(takeAll(steps.slice(from), created, upgrade));
        },
        // Another tab waits until this page closes the database, to upgrade or delete it.
        blocking: () => location.reload(),
        terminated: forget,
      });
    } catch (error) {
      forget();
      if (isNewer(error)) return giveWay();
      throw error;
    }
  }

  async function begin<Mode extends IDBTransactionMode>(names: readonly string[], mode: Mode) {
    const transaction = (await connect()).transaction([...names], mode);
    bestEffort(transaction.done);
    return { transaction, stores: names.map((each) => transaction.objectStore(each)) };
  }

  /** Writes everything in one transaction. Returns false if the page is left before all is surely stored. */
  async function write(
    names: readonly string[],
    work: (...stores: Store[]) => Promise<unknown>,
  ): Promise<boolean> {
    const { transaction, stores } = await begin(names, "readwrite");
    return finish(transaction, work(...stores));
  }

  return {
    write,

    /** `ask` must make all its requests at once, since the transaction is committed right after. */
    async read<Answer>(
      from: string,
      ask: (store: Store<"readonly">) => Promise<Answer>,
    ): Promise<Answer> {
      const { transaction, stores } = await begin([from], "readonly");
      const asking = ask(stores[0]!);
      transaction.commit();
      const [answer] = await Promise.all([asking, transaction.done]);
      return answer;
    },

    /** Like `write`, for changes that depend on the stored data. */
    async change<Seen>(names: readonly string[], change: Change<Seen>): Promise<boolean> {
      const { transaction, stores } = await begin(names, "readwrite");
      const seen = await unlessLeft(async () => ({ answer: await change.look(...stores) }));
      if (seen) return finish(transaction, change.write(seen.answer, ...stores));
      transaction.abort();
      return write(names, (...others) => change.write(change.unseen, ...others));
    },

    open: async (): Promise<readonly string[]> => [...(await connect()).objectStoreNames],

    async close(): Promise<void> {
      (await connect()).close();
      forget();
    },
  };
}

/**
 * Commits without waiting for the answers, so that the browser can finish the work even if the page is left.
 */
async function finish(
  transaction: IDBPTransaction<unknown, string[], "readwrite">,
  working: Promise<unknown>,
): Promise<boolean> {
  transaction.commit();
  return Boolean(await unlessLeft(() => Promise.all([working, transaction.done])));
}

/** Returns the answer, or undefined once the page is left. */
export function unlessLeft<Answer>(ask: () => Promise<Answer>): Promise<Answer | undefined> {
  return new Promise((resolve, reject) => {
    const giveUp = () => appLifecycle.state === "detached" && resolve(undefined);
    const forget = appLifecycle.observe(giveUp);
    ask().then(resolve, reject).finally(forget);
    giveUp();
  });
}

/** Runs the steps. If one fails, or the page is left meanwhile, the database stays as it was. */
async function takeAll(steps: readonly Step[], created: IDBPDatabase, upgrade: Upgrade) {
  try {
    const taken = await unlessLeft(async () => {
      for (const step of steps) await step(created, upgrade);
      return steps.length;
    });
    if (taken) upgrade.commit();
    else upgrade.abort();
  } catch (error) {
    console.warn("The database stays as it was, since a step failed", error);
    upgrade.abort();
  }
}

const isNewer = (error: unknown) => error instanceof DOMException && error.name === "VersionError";

/**
 * Asks the person to reload, since a newer version of the app has changed the database. Never resolves, so
 * that the caller writes nothing.
 */
function giveWay(): Promise<never> {
  document.documentElement.dataset.cover = "outdated";
  return new Promise(() => {});
}
