import type Database from "better-sqlite3";

export type Step = (db: Database.Database) => unknown;

/**
 * Each step converts the stored data from one version to the next. When the form of a table or record
 * changes, add a step, and never edit an old one.
 *
 * The first release began with version 3, so the first three steps do nothing.
 */
export const STEPS: readonly Step[] = Array<Step>(3).fill(() => {});
