import Database from "better-sqlite3";
import { openData } from "./openData";
import { isFull } from "./Refusal";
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

/** Gets documents in JSON, as they were before and as they are now. */
type ChangeListener = (before: readonly string[], now: readonly string[]) => void;

export interface Store {
  readonly db: Database.Database;
  collection<T extends Stored>(name: string): Collection<T>;
  /** Makes documents quick to find by this field. Gives the words that must follow `SELECT body` for it. */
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
  db.exec(
    `CREATE TABLE IF NOT EXISTS documents (
       position INTEGER PRIMARY KEY,
       collection TEXT NOT NULL,
       id TEXT NOT NULL,
       body TEXT NOT NULL,
       UNIQUE (collection, id)
     )`,
  );

  const get = db.prepare("SELECT body FROM documents WHERE collection = ? AND id = ?").pluck();
  const all = db
    .prepare("SELECT body FROM documents WHERE collection = ? ORDER BY position")
    .pluck();
  const put = db.prepare(
    `INSERT INTO documents (collection, id, body) VALUES (?, ?, ?)
     ON CONFLICT (collection, id) DO UPDATE SET body = excluded.body`,
  );
  const remove = db.prepare("DELETE FROM documents WHERE collection = ? AND id = ?");

  function ifRoom(work: () => void): void {
    // A full disk also ends the transaction around this work, which must then fail as a whole.
    const isPart = db.inTransaction;
    try {
      work();
    } catch (error) {
      if (isPart || !isFull(error)) throw error;
    }
  }

  /**
   * Creates an index of a collection, and gives the words with which a query uses it. The arguments come from the
   * code, never from a request.
   */
  function indexed(name: string, purpose: string, keys: readonly string[]): string {
    const [index, kind] = [`"${name}.${purpose}"`, `collection = '${name}'`];
    let use = "";
    // If the disk is too full for the index, queries do without.
    ifRoom(() => {
      db.exec(`CREATE INDEX IF NOT EXISTS ${index} ON documents (${keys.join()}) WHERE ${kind}`);
      use = `INDEXED BY ${index}`;
    });
    return `FROM documents ${use} WHERE ${kind}`;
  }

  const indexBy = (name: string, field: string) =>
    indexed(name, field, [valueOf(field), "position"]);

  let waiting: (() => void)[] = [];
  let changed = { before: [] as string[], now: [] as string[] };
  let watched: { names: readonly string[]; listener: ChangeListener } | undefined;

  const indexes = new Map<string, ReturnType<typeof openIndex>>();
  const listings = new Map<string, ReturnType<typeof openPages>>();

  function undoable<R>(work: () => R): R {
    try {
      return db.transaction(work)();
    } catch (error) {
      // The indexes that `work` has created are gone again, and these queries can't do without them.
      indexes.clear();
      listings.clear();
      throw error;
    }
  }

  function transaction<R>(work: () => R): R {
    if (db.inTransaction) return undoable(work);
    waiting = [];
    changed = { before: [], now: [] };
    const result = undoable(() => {
      const done = work();
      watched?.listener(changed.before, changed.now);
      return done;
    });
    for (const deed of waiting) deed();
    return result;
  }

  /** Stores or deletes a document. */
  function change(name: string, id: string, body?: string): void {
    const write = () => (body === undefined ? remove.run(name, id) : put.run(name, id, body));
    if (!watched?.names.includes(name)) return void write();
    transaction(() => {
      const former = get.get(name, id) as string | undefined;
      if (former) changed.before.push(former);
      if (body) changed.now.push(body);
      write();
    });
  }

  function openIndex(name: string, field: string) {
    const found = `${indexBy(name, field)} AND ${valueOf(field)}`;
    return {
      equal: db.prepare(`SELECT body ${found} = ? ORDER BY position`).pluck(),
      count: db.prepare(`SELECT count(*) ${found} = ?`).pluck(),
      size: db.prepare(`SELECT total(octet_length(body)) ${found} = ?`).pluck(),
      below: db.prepare(`SELECT body ${found} < ? ORDER BY position`).pluck(),
      deleteBelow: db.prepare(`DELETE ${found} < ?`),
    };
  }

  function openPages(name: string, fields: readonly string[], by?: string, without?: string) {
    const shown = without ? `json_remove(body, '$.${without}')` : "body";
    const sorting = by ? [valueOf(by), "position"] : ["position"];
    const keys = [...fields.map(valueOf), ...sorting, ...(without ? [shown] : [])];
    const purpose = [...fields, by, without, "page"].filter(Boolean).join(".");
    const conditions = fields.map((field) => `AND ${valueOf(field)} IS ?`);
    const found = [indexed(name, purpose, keys), ...conditions].join(" ");
    const latest = sorting.map((key) => `${key} DESC`);
    return {
      page: db.prepare(`SELECT ${shown} ${found} ORDER BY ${latest} LIMIT ? OFFSET ?`).pluck(),
      total: db.prepare(`SELECT count(*) ${found}`).pluck(),
    };
  }

  return {
    db,
    collection<T extends Stored>(name: string): Collection<T> {
      function indexOf(field: string) {
        const key = `${name}.${field}`;
        const index = indexes.get(key) ?? openIndex(name, field);
        indexes.set(key, index);
        return index;
      }
      return {
        get(id) {
          const body = get.get(name, id);
          return body === undefined ? undefined : parse<T>(body);
        },
        all: () => all.all(name).map(parse<T>),
        listing<Listed>(expression: string) {
          const found = indexed(name, "listing", ["position", expression]);
          const read = db.prepare(`SELECT ${expression} ${found} ORDER BY position`).pluck();
          return () => read.all().map(parse<Listed>);
        },
        where: (field, value) =>
          indexOf(field)
            .equal.all(value)
            .map(parse<T>),
        page(match, { page, size }, { by, without } = {}) {
          const values = Object.entries(match).filter(([, value]) => value !== undefined);
          const fields = values.map(([field]) => field);
          // SQLite reads a document's booleans as numbers.
          const wanted = values.map(([, value]) => (typeof value === "boolean" ? +value : value));
          const key = JSON.stringify([name, fields, by, without]);
          const pages = listings.get(key) ?? openPages(name, fields, by, without);
          listings.set(key, pages);
          return {
            items: pages.page.all(...wanted, size, (page - 1) * size).map(parse<T>),
            total: pages.total.get(...wanted) as number,
          };
        },
        count: (field, value) => indexOf(field).count.get(value) as number,
        size: (field, value) => indexOf(field).size.get(value) as number,
        total(field, expression) {
          const key = valueOf(field);
          const found = indexed(name, `${field}.total`, ["collection", key, expression]);
          const read = db.prepare(`SELECT total(${expression}) ${found} AND ${key} = ?`).pluck();
          return (value) => read.get(value) as number;
        },
        below: (field, limit) =>
          indexOf(field)
            .below.all(limit)
            .map(parse<T>),
        put: (document) => change(name, document.id, JSON.stringify(document)),
        deleteBelow: (field, limit) => void indexOf(field).deleteBelow.run(limit),
        delete: (id) => change(name, id),
      };
    },
    index: indexBy,
    transaction,
    watch: (names, listener) => void (watched ??= { names, listener }),
    afterwards: (deed) => (db.inTransaction ? void waiting.push(deed) : deed()),
    ifRoom,
    close: () => void db.close(),
  };
}

const valueOf = (field: string) => `body ->> '${field}'`;

function parse<T>(body: unknown): T {
  return JSON.parse(body as string);
}
