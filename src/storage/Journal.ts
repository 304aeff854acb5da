import type { IDBPDatabase } from "idb";

/** Asked after each write, with the number of entries and of frames that no longer count. */
export type CompactWhen = (entries: number, deletedEntries: number) => boolean;

interface Frame {
  id: number;
  /** Missing when the browser couldn't give the frame back. */
  key?: string;
  value?: unknown;
  /** Its entry was deleted. Until compaction the frame hides older ones of the same key. */
  deleted?: true;
}

/** Reads a store at once or, when part of it is damaged, frame by frame. */
async function readFrames(database: IDBPDatabase, store: string): Promise<Frame[]> {
  try {
    return await database.getAll(store);
  } catch {
    const ids = (await database.getAllKeys(store)) as number[];
    return Promise.all(ids.map((id) => database.get(store, id).catch(() => ({ id }))));
  }
}

/** A box on disk: each write appends a frame, and compaction drops the dead ones. */
export class Journal {
  private readonly connect: () => Promise<IDBPDatabase>;
  private readonly store: string;
  private readonly compactWhen: CompactWhen;
  private readonly live = new Map<string, number>();
  private readonly dead = new Set<number>();
  private lastWrite = Promise.resolve();

  constructor(connect: () => Promise<IDBPDatabase>, store: string, compactWhen: CompactWhen) {
    this.connect = connect;
    this.store = store;
    this.compactWhen = compactWhen;
  }

  async load(): Promise<Map<string, unknown>> {
    const entries = new Map<string, unknown>();
    for (const { id, key, value, deleted } of await readFrames(await this.connect(), this.store)) {
      if (key !== undefined) {
        this.bury(key);
        entries.delete(key);
      }
      if (key === undefined || deleted) {
        this.dead.add(id);
        continue;
      }
      this.live.set(key, id);
      entries.set(key, value);
    }
    return entries;
  }

  put(key: string, value: unknown): Promise<void> {
    return this.write(async (database) => {
      const id = (await database.add(this.store, { key, value })) as number;
      this.bury(key);
      this.live.set(key, id);
    });
  }

  delete(keys: string[]): Promise<void> {
    return this.write(async (database) => {
      const { store, done } = database.transaction(this.store, "readwrite");
      for (const key of keys) {
        const id = this.live.get(key);
        if (id !== undefined) void store.put({ id, key, deleted: true } satisfies Frame);
      }
      await done;
      for (const key of keys) this.bury(key);
    });
  }

  clear(): Promise<void> {
    return this.write(async (database) => {
      await database.clear(this.store);
      this.live.clear();
      this.dead.clear();
    });
  }

  private bury(key: string): void {
    const id = this.live.get(key);
    if (id === undefined) return;
    this.live.delete(key);
    this.dead.add(id);
  }

  /** Writes reach the disk one after another; a failed one holds up no other. */
  private write(change: (database: IDBPDatabase) => Promise<void>): Promise<void> {
    const written = this.lastWrite.then(async () => change(await this.connect()));
    this.lastWrite = written.then(() => this.compact()).catch(() => {});
    return written;
  }

  private async compact(): Promise<void> {
    if (!this.compactWhen(this.live.size, this.dead.size)) return;
    const { store, done } = (await this.connect()).transaction(this.store, "readwrite");
    for (const id of this.dead) void store.delete(id);
    await done;
    this.dead.clear();
  }
}
