import type { IDBPDatabase, IDBPTransaction } from "idb";
import { database } from "../platform/database";
import type { Box } from "./Box";
import { readStore } from "./readStore";

const VERSION = 2;

/** What version 1 added at each write. The last frame of a key has its value, or none once deleted. */
interface Frame {
  readonly key: string;
  readonly value?: unknown;
}

/** Opens boxes that share one database. Should it not open, a spare one takes its place. */
export async function openBoxes(databaseName: string, boxes: readonly Box[]): Promise<void> {
  const connect = await firstToOpen([databaseName, `${databaseName}_spare`], boxes);
  await Promise.all(boxes.map((box) => box.open(connect)));
}

async function firstToOpen(databaseNames: readonly string[], boxes: readonly Box[]) {
  for (const databaseName of databaseNames) {
    const connect = database(
      databaseName,
      async (created, from, _, upgrade) => {
        for (const { name } of boxes) await makeStore(name, created, from, upgrade);
      },
      VERSION,
    );
    try {
      await connect();
      return connect;
    } catch (error) {
      console.warn(`The database ${databaseName} can't be opened`, error);
    }
  }
  return undefined;
}

async function makeStore(
  name: string,
  created: IDBPDatabase,
  from: number,
  upgrade: IDBPTransaction<unknown, string[], "versionchange">,
): Promise<void> {
  if (from === 0) return void created.createObjectStore(name);

  const frames = await readStore<Frame>(upgrade.objectStore(name));
  created.deleteObjectStore(name);
  const store = created.createObjectStore(name);
  const values = new Map([...frames.values()].map(({ key, value }) => [key, value]));
  for (const [key, value] of values)
    if (value !== undefined) await store.put(JSON.stringify(value), key);
}
