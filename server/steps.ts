import type Database from "better-sqlite3";

export type Step = (db: Database.Database) => unknown;

/**
 * Each takes what people have from one version to the next. Whoever changes the form of a table or of a stored
 * record adds one, and leaves the others as they are: the data that a server finds may be of any age. New data
 * begins in the latest form, and a table that is new needs none.
 */
export const STEPS: readonly Step[] = [
  // At first, scripts had no revisions.
  (db) =>
    db.exec(
      `UPDATE documents SET body = json_set(body, '$.revision', 1)
       WHERE collection = 'projects' AND body ->> 'revision' IS NULL`,
    ),
  // Pictures remembered what people look like on the photos that had come with their order.
  (db) =>
    db.exec(
      `UPDATE documents SET body = json_remove(body, '$.recipe', '$.cast')
       WHERE collection = 'made' AND body ->> 'cast' IS NOT NULL AND (
         body ->> 'recipe' IS NULL
         OR EXISTS (SELECT 1 FROM json_each(body, '$.recipe.sources') WHERE value ->> 'look' IS NOT NULL)
       )`,
    ),
  // Orders for a face stayed open when it was private again.
  (db) =>
    db.exec(
      `UPDATE documents SET body = json_set(body, '$.state', 'cancelled')
       WHERE collection = 'orders' AND body ->> 'state' = 'pending' AND body ->> '$.goods.wareId' IN (
         SELECT id FROM documents WHERE collection = 'faces' AND NOT body ->> 'isPublic'
       )`,
    ),
];
