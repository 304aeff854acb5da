import type Database from "better-sqlite3";

export type Step = (db: Database.Database) => unknown;

/**
 * Each takes what people have from one version to the next. Whoever changes the form of a table or of a stored
 * record adds one, and leaves the others as they are: the data that a server finds may be of any age. New data
 * begins in the latest form, and a table that is new needs none. The first release began with version 3, so the
 * first three steps do nothing.
 */
export const STEPS: readonly Step[] = Array<Step>(3).fill(() => {});
