import Database from "better-sqlite3";
import { ifRoom, indexBy, indexed, openIndex, openPages, valueOf } from "./indexes";
import { openData } from "./openData";
import { type ChangeListener, openDocuments } from "./openDocuments";
import type { AskedPage } from "./pageOf";
import { STEPS } from "./steps";

export interface Stored {
  readonly id: string;
}

type Value = string | number | boolean;

/** The wanted values by field, or by path for nested fields. `null` finds documents without a value there. */
type Match<T> = { readonly [Field in keyof T]?: (T[Field] & Value) | null | undefined } & {
  readonly [path: `$.${string}`]: Value;
};

/** JSON documents of one kind, in the order in which they were added. */
export interface Collection<T extends Stored> {
  get(id: string): T | undefined;
  all(): T[];
  /**
   * Returns a function that reads only the part of each document that lists show. The SQL `expression` takes
   * that part from the document's `body`.
   */
  listing<Listed>(expression: string): () => Listed[];
  where<K extends keyof T & string>(field: K, value: T[K] & (string | number)): T[];
  /** The newest come first, or those with the highest value in the field `by`. */
  page<Left extends keyof T & string = never>(
    match: Match<T>,
    asked: AskedPage,
    options?: { readonly by?: keyof T & string; readonly without?: Left },
  ): { items: Omit<T, Left>[]; total: number };
  count<K extends keyof T & string>(field: K, value: T[K] & (string | number)): number;
  /** The size of the documents with this value, in bytes. */
  size<K extends keyof T & string>(field: K, value: T[K] & (string | number)): number;
  /** Returns a function that sums an SQL `expression` over the documents with a value in this field. */
  total(field: keyof T & string, expression: string): (value: string) => number;
  below(field: keyof T & string, limit: number): T[];
  put(document: T): void;
  deleteBelow(field: keyof T & string, limit: number): void;
  delete(id: string): void;
}

export interface Store {
  readonly db: Database.Database;
  collection<T extends Stored>(name: string): Collection<T>;
  /** Makes documents quick to find by this field. Gives the words between `SELECT body` and `= ?`. */
  index(name: string, field: string): string;
  transaction<R>(work: () => R): R;
  /** Runs `deed` once the running transaction is stored, and never if it fails. */
  afterwards(deed: () => void): void;
  /**
   * At the end of each transaction, the listener gets the changed documents of these collections. Only the first
   * call counts, as the samples open several backends on one store.
   */
  watch(names: readonly string[], listener: ChangeListener): void;
  /** Does work that reading can do without. While the disk is full, it is left for later. */
  ifRoom(work: () => void): void;
  close(): void;
}

export function openStore(dataDir?: string, steps = STEPS): Store {
  const db = dataDir ? openData(dataDir, steps) : new Database(":memory:");
  const indexes = new Map<string, ReturnType<typeof openIndex>>();
  const listings = new Map<string, ReturnType<typeof openPages>>();
  const { get, all, change, ...transactions } = openDocuments(db, [indexes, listings]);

  return {
    db,
    collection<T extends Stored>(name: string): Collection<T> {
      function indexOf(field: string) {
        const key = `${name}.${field}`;
        const index = indexes.get(key) ?? openIndex(db, name, field);
        indexes.set(key, index);
        return index;
      }
      const select = (query: Database.Statement, ...values: unknown[]) =>
        query.all(...values).map(parse<T>);
      return {
        get(id) {
          const body = get.get(name, id);
          return body === undefined ? undefined : parse<T>(body);
        },
        all: () => select(all, name),
        listing<Listed>(expression: string) {
          const found = indexed(db, name, "listing", ["position", expression]);
          const read = db.prepare(`SELECT ${expression} ${found} ORDER BY position`).pluck();
          return () => read.all().map(parse<Listed>);
        },
        where: (field, value) => select(indexOf(field).equal, value),
        page(match, { page, size }, { by, without } = {}) {
          const values = Object.entries(match).filter(([, value]) => value !== undefined);
          const fields = values.map(([field]) => field);
          // SQLite reads a document's booleans as numbers.
          const wanted = values.map(([, value]) => (typeof value === "boolean" ? +value : value));
          const key = JSON.stringify([name, fields, by, without]);
          const pages = listings.get(key) ?? openPages(db, name, fields, by, without);
          listings.set(key, pages);
          return {
            items: select(pages.page, ...wanted, size, (page - 1) * size),
            total: pages.total.get(...wanted) as number,
          };
        },
        count: (field, value) => indexOf(field).count.get(value) as number,
        size: (field, value) => indexOf(field).size.get(value) as number,
        total(field, expression) {
          const key = valueOf(field);
          const found = indexed(db, name, `${field}.total`, ["collection", key, expression]);
          const read = db.prepare(`SELECT total(${expression}) ${found} AND ${key} = ?`).pluck();
          return (value) => read.get(value) as number;
        },
        below: (field, limit) => select(indexOf(field).below, limit),
        put: (document) => change(name, document.id, JSON.stringify(document)),
        deleteBelow: (field, limit) => void indexOf(field).deleteBelow.run(limit),
        delete: (id) => change(name, id),
      };
    },
    index: (name, field) => indexBy(db, name, field),
    ifRoom: (work) => ifRoom(db, work),
    close: () => void db.close(),
    ...transactions,
  };
}

const parse = <T>(body: unknown): T => JSON.parse(body as string);
