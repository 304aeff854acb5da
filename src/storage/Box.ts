import type { IDBPDatabase, IDBPObjectStore, IDBPTransaction } from "idb";
import { observable, type ObservableMap, reaction, runInAction } from "mobx";
import { bestEffort } from "../kernel/bestEffort";
import { appLifecycle } from "../platform/appLifecycle";
import { inOneGo } from "../platform/database";
import { dropDamaged } from "./dropDamaged";

type Connect = () => Promise<IDBPDatabase>;
type Transaction = IDBPTransaction<unknown, [string], "readwrite">;
type Store = Transaction["store"];
/** Reads what is stored, and gives what is to take its place, if anything. */
type Look = (store: Store) => Promise<readonly Text[] | undefined>;
/** A value as JSON, so that nobody changes a stored one but by writing it. */
type Text = string | undefined;

const textOf = (value: unknown): Text => JSON.stringify(value);
const valueOf = <T>(text: Text) => (text === undefined ? undefined : (JSON.parse(text) as T));

/**
 * Named values that all open tabs of the app share, read at once from memory. Views follow what they
 * read. A value of undefined is none.
 */
export class Box {
  readonly name: string;
  #opened: ObservableMap<string, string> | undefined;
  #connect: Connect | undefined;
  #tabs: BroadcastChannel | undefined;
  #writes = 0;

  constructor(name: string) {
    this.name = name;
  }

  /** Without a database the box lasts as long as the page. */
  async open(connect?: Connect): Promise<void> {
    this.#connect = connect;
    if (connect) {
      // Before reading, so that no change slips between the two.
      this.#tabs = new BroadcastChannel(`box ${this.name}`);
      this.#tabs.addEventListener("message", ({ data: keys }) => bestEffort(this.refresh(keys)));
    }
    this.#opened = observable.map(await this.#load(), { deep: false });
  }

  get<T>(key: string): T | undefined;
  get<T>(key: string, fallback: T): T;
  get<T>(key: string, fallback?: T): T | undefined {
    const text = this.#texts.get(key);
    return text === undefined ? fallback : valueOf<T>(text);
  }

  has(key: string): boolean {
    return this.#texts.has(key);
  }

  keys(): string[] {
    return [...this.#texts.keys()];
  }

  /** Whether a value, or anything inside one, is this text. */
  mentions(text: string): boolean {
    const written = JSON.stringify(text);
    return [...this.#texts.values()].some((value) => value.includes(written));
  }

  /** Resolves when the value is on disk; `get` gives it right away. */
  async put(key: string, value: unknown): Promise<void> {
    await this.#replace([key], [textOf(value)]);
  }

  /**
   * Reads, edits and writes in one step, so that no tab's change is lost. `edit` runs once on what
   * this tab knows, to show the result at once, and again on what is stored: it only computes.
   */
  change<T>(key: string, edit: (value: T | undefined) => T | undefined): Promise<void> {
    return this.changeAll<T>([key], ([value]) => [edit(value)]);
  }

  /** Like `change`, for values that depend on each other. */
  async changeAll<T>(
    keys: readonly string[],
    edit: (values: (T | undefined)[]) => readonly (T | undefined)[],
  ): Promise<void> {
    const edited = (texts: Text[]) => edit(texts.map((text) => valueOf<T>(text))).map(textOf);
    const known = edited(keys.map((key) => this.#texts.get(key)));
    this.#show(keys, known);
    await this.#write(keys, known, async (store) => edited(await readTexts(store, keys)));
    await this.refresh(keys);
  }

  /**
   * Writes all of these, unless another tab has changed the value of `key` and this one hadn't heard of it
   * yet. Then it gives false, and this tab has taken over the other's value.
   */
  async putAllUnlessNewer(key: string, values: ReadonlyMap<string, unknown>): Promise<boolean> {
    const known = this.#texts.get(key);
    const keys = [...values.keys()];
    const texts = [...values.values()].map(textOf);
    let isNewer = false;
    await this.#write(keys, texts, async (store) => {
      isNewer = (await store.get(key)) !== known;
      return isNewer ? undefined : texts;
    });
    if (isNewer) await this.refresh([key]);
    else this.#show(keys, texts);
    return !isNewer;
  }

  delete(key: string): Promise<void> {
    return this.deleteAll([key]);
  }

  async deleteAll(keys: readonly string[]): Promise<void> {
    if (keys.length > 0) await this.#replace(keys, []);
  }

  clear(): Promise<void> {
    return this.deleteAll(this.keys());
  }

  /** Calls `listener` whenever the value has become another, in whichever tab. */
  watch<T>(key: string, listener: (value: T | undefined) => void): () => void {
    return reaction(
      () => this.#texts.get(key),
      (text) => listener(valueOf<T>(text)),
    );
  }

  /** Shows what is stored now. What was written here meanwhile is newer, so it reads again. */
  async refresh(keys: readonly string[]): Promise<void> {
    if (!this.#connect) return;
    let texts: Text[];
    let writes: number;
    do {
      writes = this.#writes;
      const connection = await this.#connect();
      const stored = await unlessClosing(() =>
        inOneGo(connection, this.name, "readonly", (store) => readTexts(store, keys)),
      );
      if (!stored) return;
      texts = stored;
    } while (writes !== this.#writes);
    this.#show(keys, texts);
  }

  get #texts(): ObservableMap<string, string> {
    if (!this.#opened) throw new Error(`The box ${this.name} is not initialised`);
    return this.#opened;
  }

  async #load(): Promise<Map<string, string>> {
    if (!this.#connect) return new Map();
    const connection = await this.#connect();
    try {
      return await readAll(connection, this.name);
    } catch (error) {
      console.warn(`Something in the box ${this.name} is damaged`, error);
      await dropDamaged(connection, [this.name]);
      return readAll(connection, this.name);
    }
  }

  async #replace(keys: readonly string[], texts: readonly Text[]): Promise<void> {
    this.#show(keys, texts);
    await this.#write(keys, texts);
  }

  /** A key without a text goes. */
  #show(keys: readonly string[], texts: readonly Text[]): void {
    runInAction(() => {
      for (const [index, key] of keys.entries()) {
        const text = texts[index];
        if (text === undefined) this.#texts.delete(key);
        else this.#texts.set(key, text);
      }
    });
  }

  /**
   * Writes these texts, or what `look` makes of those that are stored. A page that is being closed gets no more
   * answers from the database, so it writes without a look, or without the end of one.
   */
  async #write(keys: readonly string[], texts: readonly Text[], look?: Look): Promise<void> {
    if (!this.#connect) return;
    this.#writes++;
    const connection = await this.#connect();
    const hasLooked =
      look &&
      !isClosing() &&
      (await saveAfterLook(connection.transaction(this.name, "readwrite"), keys, look));
    if (!hasLooked)
      await unlessClosing(() =>
        inOneGo(connection, this.name, "readwrite", (store) => save(store, keys, texts)),
      );
    this.#tabs?.postMessage(keys);
  }
}

const isClosing = () => appLifecycle.state === "detached";

/**
 * A page that is being closed hears nothing more of its database. Then this gives undefined, so that whatever
 * waits for an answer goes on, and can still write.
 */
function unlessClosing<Answer>(ask: () => Promise<Answer>): Promise<Answer | undefined> {
  return new Promise((resolve, reject) => {
    const giveUp = () => isClosing() && resolve(undefined);
    const forget = appLifecycle.observe(giveUp);
    ask().then(resolve, reject).finally(forget);
    giveUp();
  });
}

/** Gives false if the page is closed before the database has answered. */
async function saveAfterLook(
  { store, done }: Transaction,
  keys: readonly string[],
  look: Look,
): Promise<boolean> {
  bestEffort(done);
  const seen = await unlessClosing(async () => ({ texts: await look(store) }));
  if (!seen) {
    // Some browsers keep a closed page for a while, and the next page would wait for its transaction.
    store.transaction.abort();
    return false;
  }
  const saving = seen.texts && save(store, keys, seen.texts);
  store.transaction.commit();
  await unlessClosing(() => Promise.all([saving, done]));
  return true;
}

async function readAll(connection: IDBPDatabase, name: string): Promise<Map<string, string>> {
  const [keys, texts] = await inOneGo(connection, name, "readonly", (store) =>
    Promise.all([store.getAllKeys(), store.getAll()]),
  );
  return new Map(keys.map((key, index) => [String(key), texts[index]]));
}

function readTexts(
  store: IDBPObjectStore<unknown, string[], string, IDBTransactionMode>,
  keys: readonly string[],
): Promise<Text[]> {
  return Promise.all(keys.map((key) => store.get(key)));
}

async function save(store: Store, keys: readonly string[], texts: readonly Text[]): Promise<void> {
  await Promise.all(
    keys.map((key, index) => {
      const text = texts[index];
      return text === undefined ? store.delete(key) : store.put(text, key);
    }),
  );
}
