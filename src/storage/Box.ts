import { adapters } from "./AdapterRegistry";
import type { Journal } from "./Journal";

/**
 * Named values, read at once from memory and written to disk in order. What goes in and what comes
 * out is copied, so that nobody changes a stored value except by `put`.
 */
export class Box {
  private readonly entries: Map<string, unknown>;
  private readonly journal: Journal | undefined;
  private readonly changes = new EventTarget();

  /** Without a journal the box lasts as long as the page. */
  constructor(entries = new Map<string, unknown>(), journal?: Journal) {
    this.entries = entries;
    this.journal = journal;
  }

  get<T>(key: string): T | undefined;
  get<T>(key: string, fallback: T): T;
  get<T>(key: string, fallback?: T): T | undefined {
    if (!this.entries.has(key)) return fallback;
    try {
      return adapters.unpack(this.entries.get(key)) as T;
    } catch (error) {
      console.warn(`The entry ${key} can't be read`, error);
      return fallback;
    }
  }

  keys(): string[] {
    return [...this.entries.keys()];
  }

  /** Resolves when the value is on disk; `get` gives it right away. */
  async put(key: string, value: unknown): Promise<void> {
    const stored = adapters.pack(value);
    this.entries.set(key, stored);
    const written = this.journal?.put(key, stored);
    this.announce(key);
    await written;
  }

  delete(key: string): Promise<void> {
    return this.deleteAll([key]);
  }

  async deleteAll(keys: readonly string[]): Promise<void> {
    const deleted = keys.filter((key) => this.entries.delete(key));
    if (deleted.length === 0) return;
    const written = this.journal?.delete(deleted);
    deleted.forEach((key) => this.announce(key));
    await written;
  }

  async clear(): Promise<void> {
    const keys = this.keys();
    this.entries.clear();
    const written = this.journal?.clear();
    keys.forEach((key) => this.announce(key));
    await written;
  }

  /** Calls `listener` at each change of the key, with undefined when it was deleted. */
  watch<T>(key: string, listener: (value: T | undefined) => void): () => void {
    const heard = () => listener(this.get<T>(key));
    this.changes.addEventListener(key, heard);
    return () => this.changes.removeEventListener(key, heard);
  }

  /** An event, so that a listener that throws stops neither the others nor the writer. */
  private announce(key: string): void {
    this.changes.dispatchEvent(new Event(key));
  }
}
