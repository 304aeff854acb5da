import { observable, type ObservableMap, reaction, runInAction } from "mobx";
import { bestEffort } from "../kernel/bestEffort";
import { type Database, type Store, unlessLeft } from "../platform/database";
import { dropDamaged } from "./dropDamaged";
import { lastWords } from "./lastWords";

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
  #database: Database | undefined;
  #tabs: BroadcastChannel | undefined;
  #writes = 0;

  constructor(name: string) {
    this.name = name;
  }

  /** Without a database the box lasts as long as the page. */
  async open(database?: Database): Promise<void> {
    this.#database = database;
    if (database) {
      // Before reading, so that no change slips between the two.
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
    await this.#replace(keys, known, async (store) => edited(await readTexts(store, keys)));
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
   * Deletes these from the device and from this tab. Other tabs go on with what they have: to them, a value that
   * goes is one that somebody has sent or emptied.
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

  /** Calls `listener` whenever the value has become another, in whichever tab. */
  watch<T>(key: string, listener: (value: T | undefined) => void): () => void {
    return reaction(
      () => this.#texts.get(key),
      (text) => listener(valueOf<T>(text)),
    );
  }

  /** Shows what is stored now. What was written here meanwhile is newer, so it reads again. */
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

  /** Those that the database has already, or that somebody has written over since, find something else there. */
  #takeLastWords(): void {
    for (const { keys, texts, former } of lastWords.take(this.name)) {
      const isMissing = keys.every((key, index) => this.#texts.get(key) === former[index]);
      if (isMissing) bestEffort(this.#replace(keys, texts));
    }
  }

  async #replace(keys: readonly string[], texts: readonly Text[], look?: Look): Promise<void> {
    // Begins first, since it notes what lay there before.
    const writing = this.#write(keys, texts, look);
    this.#show(keys, texts);
    await writing;
    this.#tabs?.postMessage(keys);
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

  /** Writes these texts, or what `look` makes of those that are stored. A page that is left can't look. */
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
