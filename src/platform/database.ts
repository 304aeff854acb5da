import { type IDBPDatabase, type IDBPObjectStore, type IDBPTransaction, openDB } from "idb";
import { bestEffort } from "../kernel/bestEffort";
import { appLifecycle } from "./appLifecycle";

export type Upgrade = IDBPTransaction<unknown, string[], "versionchange">;

/** Takes what a database holds from one version to the next; the first begins with nothing. */
type Step = (database: IDBPDatabase, upgrade: Upgrade) => unknown;

export type Store<Mode extends IDBTransactionMode = "readwrite"> = IDBPObjectStore<
  unknown,
  string[],
  string,
  Mode
>;

interface Change<Seen> {
  /** Reads what the change depends on. */
  look(...stores: Store[]): Promise<Seen>;
  /** What to go by when the page is left before it has an answer. */
  readonly unseen: Seen;
  write(seen: Seen, ...stores: Store[]): Promise<unknown>;
}

export type Database = ReturnType<typeof database>;

/**
 * The only way into a database of this device. It leaves no transaction open when the page is left: Safari keeps
 * such a page for a while, and the next one would wait for it, and stay white.
 *
 * Whoever changes the form of what is kept adds a step, and leaves the others as they are: a phone may come
 * with data of any age. Without any step, only what is there already opens.
 */
export function database(name: string, ...steps: readonly Step[]) {
  let connection: Promise<IDBPDatabase> | undefined;

  /** Connects again after the browser has dropped the connection, as phones do to pages in the background. */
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

  async function begin<Mode extends IDBTransactionMode>(names: readonly string[], mode: Mode) {
    const transaction = (await connect()).transaction([...names], mode);
    bestEffort(transaction.done);
    return { transaction, stores: names.map((each) => transaction.objectStore(each)) };
  }

  /** Writes all at once. Gives false if the page is left before that is certain to be stored. */
  async function write(
    names: readonly string[],
    work: (...stores: Store[]) => Promise<unknown>,
  ): Promise<boolean> {
    const { transaction, stores } = await begin(names, "readwrite");
    return finish(transaction, work(...stores));
  }

  return {
    write,

    /** Asks a store for all at once. A page that is left gets no answer. */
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

    /** Like `write`, for what depends on what is there. */
    async change<Seen>(names: readonly string[], change: Change<Seen>): Promise<boolean> {
      const { transaction, stores } = await begin(names, "readwrite");
      const seen = await unlessLeft(async () => ({ answer: await change.look(...stores) }));
      if (seen) return finish(transaction, change.write(seen.answer, ...stores));
      transaction.abort();
      return write(names, (...others) => change.write(change.unseen, ...others));
    },

    /** Opens it, which all else does by itself. Gives the names of its stores. */
    open: async (): Promise<readonly string[]> => [...(await connect()).objectStoreNames],

    async close(): Promise<void> {
      (await connect()).close();
      forget();
    },
  };
}

/**
 * Has the browser finish by itself. Otherwise it would wait until the page has heard of each step, which one that
 * is left never does.
 */
async function finish(
  transaction: IDBPTransaction<unknown, string[], "readwrite">,
  working: Promise<unknown>,
): Promise<boolean> {
  transaction.commit();
  return Boolean(await unlessLeft(() => Promise.all([working, transaction.done])));
}

/**
 * A page that is left hears nothing more of its databases. Then this gives undefined, so that whatever waits for
 * an answer goes on, and can still write.
 */
export function unlessLeft<Answer>(ask: () => Promise<Answer>): Promise<Answer | undefined> {
  return new Promise((resolve, reject) => {
    const giveUp = () => appLifecycle.state === "detached" && resolve(undefined);
    const forget = appLifecycle.observe(giveUp);
    ask().then(resolve, reject).finally(forget);
    giveUp();
  });
}

/** Should one fail, or the page be left meanwhile, the database stays as it was, or none. */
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
 * What a newer version of the app keeps is not for this one. The page says so, and offers to be loaded anew.
 * Whoever asked for the database waits until then: elsewhere, nobody would look for what they write.
 */
function giveWay(): Promise<never> {
  document.documentElement.dataset.cover = "outdated";
  return new Promise(() => {});
}
