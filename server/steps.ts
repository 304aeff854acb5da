import type Database from "better-sqlite3";

export type Step = (db: Database.Database) => unknown;

/**
 * Each step converts the stored data from one version to the next. When the form of a table or record
 * changes, add a step, and never edit an old one.
 *
 * The first release began with version 3, so the first three steps do nothing.
 */
export const STEPS: readonly Step[] = [...Array<Step>(3).fill(() => {}), addOwnersOfFiles];

function addOwnersOfFiles(db: Database.Database): void {
  db.exec(`
    WITH owned (file, ownerId) AS MATERIALIZED (
      SELECT id, substr(id, 9, instr(substr(id, 9), '/') - 1) FROM documents
        WHERE collection = 'storage_objects' AND id LIKE 'uploads/%'
      UNION SELECT 'faces/' || ifnull(body ->> 'formerId', id), body ->> 'ownerId' FROM documents
        WHERE collection = 'uploads'
      UNION SELECT substr(body ->> address.column1, 30), body ->> 'accountId'
        FROM documents, (VALUES ('url'), ('thumbnailUrl')) AS address WHERE collection = 'assets'
    )
    UPDATE documents SET body = json_set(body, '$.ownerId', ownerId) FROM owned
      WHERE collection = 'storage_objects' AND id = file`);
}
