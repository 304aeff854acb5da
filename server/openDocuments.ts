/*
 * Keeps JSON documents in one SQLite table and hands out the queries and functions that read,
 * change and watch them. A change to a watched collection runs in a transaction, which gathers the
 * old and new bodies. The listener gets them once, just before the outermost commit. Deeds given
 * to `afterwards` wait until that commit is done.
 */
import type { Database } from "better-sqlite3";

/** Gets documents in JSON, as they were before and as they are now. */
export type ChangeListener = (before: readonly string[], now: readonly string[]) => void;

export function openDocuments(db: Database, prepared: readonly Map<string, unknown>[]) {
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
  // An update keeps the row's `position`, so a changed document stays in its place in `all`.
  // Replacing the row would move it to the end.
  const put = db.prepare(
    `INSERT INTO documents (collection, id, body) VALUES (?, ?, ?)
     ON CONFLICT (collection, id) DO UPDATE SET body = excluded.body`,
  );
  const remove = db.prepare("DELETE FROM documents WHERE collection = ? AND id = ?");

  let waiting: (() => void)[] = [];
  let changed = { before: [] as string[], now: [] as string[] };
  let watched: { names: readonly string[]; listener: ChangeListener } | undefined;

  function undoable<R>(work: () => R): R {
    try {
      return db.transaction(work)();
    } catch (error) {
      // The indexes that `work` has created are gone again, and these queries can't do without them.
      for (const queries of prepared) queries.clear();
      throw error;
    }
  }

  function transaction<R>(work: () => R): R {
    // Within another transaction this becomes a savepoint. It adds to the outer lists, and the
    // outer call tells the listener.
    if (db.inTransaction) return undoable(work);
    waiting = [];
    changed = { before: [], now: [] };
    const result = undoable(() => {
      const done = work();
      // Runs before the commit, so an error in the listener undoes the work too.
      watched?.listener(changed.before, changed.now);
      return done;
    });
    // Reached only after the commit. If the work throws, its deeds never run.
    for (const deed of waiting) deed();
    return result;
  }

  /** Stores or deletes a document. */
  function change(name: string, id: string, body?: string): void {
    const write = () => (body === undefined ? remove.run(name, id) : put.run(name, id, body));
    if (!watched?.names.includes(name)) return void write();
    transaction(() => {
      // Must be read before `write`, which replaces or deletes it.
      const former = get.get(name, id) as string | undefined;
      if (former) changed.before.push(former);
      if (body) changed.now.push(body);
      write();
    });
  }

  // The first watcher stays, and later calls change nothing.
  const watch = (names: readonly string[], listener: ChangeListener) =>
    void (watched ??= { names, listener });
  const afterwards = (deed: () => void) => (db.inTransaction ? void waiting.push(deed) : deed());

  return { get, all, change, transaction, watch, afterwards };
}
