import type { Database } from "better-sqlite3";
import { isFull } from "./Refusal";

export const valueOf = (field: string) => `body ->> '${field}'`;

export function ifRoom(db: Database, work: () => void): void {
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
export function indexed(db: Database, name: string, purpose: string, keys: readonly string[]) {
  const [index, kind] = [`"${name}.${purpose}"`, `collection = '${name}'`];
  let use = "";
  // If the disk is too full for the index, queries do without.
  ifRoom(db, () => {
    db.exec(`CREATE INDEX IF NOT EXISTS ${index} ON documents (${keys.join()}) WHERE ${kind}`);
    use = `INDEXED BY ${index}`;
  });
  return `FROM documents ${use} WHERE ${kind}`;
}

export const indexBy = (db: Database, name: string, field: string) =>
  `${indexed(db, name, field, [valueOf(field), "position"])} AND ${valueOf(field)}`;

export function openIndex(db: Database, name: string, field: string) {
  const found = indexBy(db, name, field);
  return {
    equal: db.prepare(`SELECT body ${found} = ? ORDER BY position`).pluck(),
    count: db.prepare(`SELECT count(*) ${found} = ?`).pluck(),
    size: db.prepare(`SELECT total(octet_length(body)) ${found} = ?`).pluck(),
    below: db.prepare(`SELECT body ${found} < ? ORDER BY position`).pluck(),
    deleteBelow: db.prepare(`DELETE ${found} < ?`),
  };
}

export function openPages(
  db: Database,
  name: string,
  fields: readonly string[],
  by?: string,
  without?: string,
) {
  const shown = without ? `json_remove(body, '$.${without}')` : "body";
  const sorting = by ? [valueOf(by), "position"] : ["position"];
  const keys = [...fields.map(valueOf), ...sorting, ...(without ? [shown] : [])];
  const purpose = [...fields, by, without, "page"].filter(Boolean).join(".");
  const conditions = fields.map((field) => `AND ${valueOf(field)} IS ?`);
  const found = [indexed(db, name, purpose, keys), ...conditions].join(" ");
  const latest = sorting.map((key) => `${key} DESC`);
  return {
    page: db.prepare(`SELECT ${shown} ${found} ORDER BY ${latest} LIMIT ? OFFSET ?`).pluck(),
    total: db.prepare(`SELECT count(*) ${found}`).pluck(),
  };
}
