import type Database from "better-sqlite3";

export type Step = (db: Database.Database) => unknown;

/**
 * Each step converts the stored data from one version to the next. Whoever changes the form of a table or of
 * a stored record adds a step, and never edits an old one, since the data may be of any age. A new database
 * begins in the latest form, and a new table needs no step. The first release began with version 3, so the
 * first three steps do nothing.
 */
export const STEPS: readonly Step[] = Array<Step>(3).fill(() => {});
