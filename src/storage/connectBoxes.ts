/*
 * Opens a database with one object store for each given name. If opening fails, values that can't
 * be read are deleted and opening is tried once more. A second failure is logged and gives
 * undefined, so callers can choose a substitute.
 */
import type { IDBPDatabase } from "idb";
import { type Database, database, type Upgrade } from "../platform/database";
import { dropDamaged } from "./dropDamaged";

type BoxStep = (name: string, created: IDBPDatabase, upgrade: Upgrade) => unknown;

/** The upgrades of a box, one for each version of the database. */
const STEPS: readonly BoxStep[] = [() => {}, (name, created) => created.createObjectStore(name)];

export async function connectBoxes(
  databaseName: string,
  names: readonly string[],
): Promise<Database | undefined> {
  const steps = STEPS.map((step) => async (created: IDBPDatabase, upgrade: Upgrade) => {
    for (const name of names) await step(name, created, upgrade);
  });
  const boxes = database(databaseName, ...steps);
  try {
    await boxes.open().catch(async () => {
      // A failed repair is ignored, since the second attempt to open decides the outcome.
      await repair(databaseName).catch(() => {});
      return boxes.open();
    });
    return boxes;
  } catch (error) {
    console.warn(`The database ${databaseName} can't be opened`, error);
    return undefined;
  }
}

async function repair(databaseName: string): Promise<void> {
  const former = database(databaseName);
  // Closes even after a failure, since a connection left open would block a version upgrade by the
  // next attempt.
  await dropDamaged(former, await former.open()).finally(() => former.close());
}
