import { observable, type ObservableMap, reaction, runInAction } from "mobx";
import { bestEffort } from "../kernel/bestEffort";
import { type Database, type Store, unlessLeft } from "../platform/database";
import { dropDamaged } from "./dropDamaged";
import { lastWords } from "./lastWords";

/**
 * Gives the values to write, which may depend on the stored ones. If it gives undefined, nothing is written.
 */
type Look = (store: Store) => Promise<readonly Text[] | undefined>;
/** A value as JSON, so that changing an object that was read doesn't change the stored one. */
type Text = string | undefined;

const textOf = (value: unknown): Text => JSON.stringify(value);
const valueOf = <T>(text: Text) => (text === undefined ? undefined : (JSON.parse(text) as T));

/** Writing undefined deletes a value. */
export class Box {
  readonly name: string;
  #opened: ObservableMap<string, string> | undefined;
  #database: Database | undefined;
  #tabs: BroadcastChannel | undefined;
  #writes = 0;

  constructor(name: string) {
    this.name = name;
  }

  /** Without a database the values last as long as the page. */
  async open(database?: Database): Promise<void> {
    this.#database = database;
    if (database) {
      // Listens before reading, so that no change by another tab is missed in between.
      this.#tabs = new BroadcastChannel(`box ${this.name}`);
      this.#tabs.addEventListener("message", ({ data: keys }) => bestEffort(this.refresh(keys)));
    }
    this.#opened = observable.map(await this.#load(), { deep: false });
    this.#takeLastWords();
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

  mentions(text: string): boolean {
    const written = JSON.stringify(text).slice(1, -1);
    return [...this.#texts.values()].some((value) => value.includes(written));
  }

  /** `get` gives the value right away, even if it can't be stored. */
  async put(key: string, value: unknown): Promise<void> {
    await this.#replace([key], [textOf(value)]);
  }

  /** Reads, edits and writes in one step. `edit` must have no side effects, since it may run twice. */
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
    await this.#replace(keys, known, async (store) => edited(await readTexts(store, keys)));
    await this.refresh(keys);
  }

  /**
   * Writes all the values, unless another tab has just changed the value of `key`. Then takes over that
   * value, and gives false.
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
    this.#tabs?.postMessage(keys);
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

  /**
   * Deletes values from the device and from this tab. Other tabs aren't told: their pages would think that
   * unsent words were sent, and clear them.
   */
  async forget(keys: readonly string[]): Promise<void> {
    if (keys.length === 0) return;
    const forgetting = this.#write(keys, []);
    this.#show(keys, []);
    await forgetting;
  }

  clear(): Promise<void> {
    return this.deleteAll(this.keys());
  }

  watch<T>(key: string, listener: (value: T | undefined) => void): () => void {
    return reaction(
      () => this.#texts.get(key),
      (text) => listener(valueOf<T>(text)),
    );
  }

  /** Takes over the stored values. Reads them again if this tab has written meanwhile. */
  async refresh(keys: readonly string[]): Promise<void> {
    const database = this.#database;
    if (!database) return;
    let texts: Text[];
    let writes: number;
    do {
      writes = this.#writes;
      const stored = await unlessLeft(() =>
        database.read(this.name, (store) => readTexts(store, keys)),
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
    if (!this.#database) return new Map();
    try {
      return await readAll(this.#database, this.name);
    } catch (error) {
      console.warn(`Something in the box ${this.name} is damaged`, error);
      await dropDamaged(this.#database, [this.name]);
      return readAll(this.#database, this.name);
    }
  }

  #takeLastWords(): void {
    for (const { keys, texts, former } of lastWords.take(this.name)) {
      const isMissing = keys.every((key, index) => this.#texts.get(key) === former[index]);
      if (isMissing) bestEffort(this.#replace(keys, texts));
      // The page that was left may have stored them without telling the other tabs.
      else this.#tabs?.postMessage(keys);
    }
  }

  async #replace(keys: readonly string[], texts: readonly Text[], look?: Look): Promise<void> {
    // The write must begin before the new values are shown, since it records the former ones.
    const writing = this.#write(keys, texts, look);
    this.#show(keys, texts);
    await writing;
    this.#tabs?.postMessage(keys);
  }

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
   * Writes what `look` makes of the stored values. A page that is being left can't read them any more, so it
   * writes `texts`.
   */
  async #write(
    keys: readonly string[],
    texts: readonly Text[],
    look: Look = async () => texts,
  ): Promise<void> {
    if (!this.#database) return;
    const turn = ++this.#writes;
    const former = keys.map((key) => this.#texts.get(key));
    const isStored = await this.#database.change([this.name], {
      look,
      unseen: texts,
      write: async (seen, store) => seen && save(store, keys, seen),
    });
    if (!isStored) lastWords.add(this.name, { turn, keys, texts, former });
  }
}

async function readAll(database: Database, name: string): Promise<Map<string, string>> {
  const [keys, texts] = await database.read(name, (store) =>
    Promise.all([store.getAllKeys(), store.getAll()]),
  );
  return new Map(keys.map((key, index) => [String(key), texts[index]]));
}

function readTexts(store: Store<IDBTransactionMode>, keys: readonly string[]): Promise<Text[]> {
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
