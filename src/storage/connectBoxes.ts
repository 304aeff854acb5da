import type { IDBPDatabase } from "idb";
import { type Database, database, type Upgrade } from "../platform/database";
import { dropDamaged } from "./dropDamaged";

/** What version 1 added at each write. The last frame of a key has its value, or none once deleted. */
interface Frame {
  readonly key: string;
  readonly value?: unknown;
}

type BoxStep = (name: string, created: IDBPDatabase, upgrade: Upgrade) => unknown;

/** Each takes a box from one version to the next. */
const STEPS: readonly BoxStep[] = [
  (name, created) => created.createObjectStore(name, { keyPath: "id", autoIncrement: true }),
  keepLastValues,
];

/** Connects to a database of boxes. Gives none if that can't be opened. */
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
  await dropDamaged(former, await former.open()).finally(() => former.close());
}

async function keepLastValues(name: string, created: IDBPDatabase, upgrade: Upgrade) {
  const frames: Frame[] = await upgrade.objectStore(name).getAll();
  created.deleteObjectStore(name);
  const store = created.createObjectStore(name);
  const values = new Map(frames.map(({ key, value }) => [key, value]));
  for (const [key, value] of values)
    if (value !== undefined) await store.put(JSON.stringify(value), key);
}
