import { type IDBPDatabase, type IDBPTransaction, openDB } from "idb";
import { bestEffort } from "../kernel/bestEffort";
import { database } from "../platform/database";
import type { Box } from "./Box";
import { dropDamaged } from "./dropDamaged";

const VERSION = 2;

/** What version 1 added at each write. The last frame of a key has its value, or none once deleted. */
interface Frame {
  readonly key: string;
  readonly value?: unknown;
}

type Upgrade = IDBPTransaction<unknown, string[], "versionchange">;

/** Opens boxes that share one database. Should it not open, a spare one takes its place. */
export async function openBoxes(databaseName: string, boxes: readonly Box[]): Promise<void> {
  const names = boxes.map(({ name }) => name);
  const connect =
    (await connectTo(databaseName, names)) ?? (await connectTo(`${databaseName}_spare`, names));
  await Promise.all(boxes.map((box) => box.open(connect).catch(() => box.open())));
}

async function connectTo(databaseName: string, stores: readonly string[]) {
  const connect = database(
    databaseName,
    (created, from, _, upgrade) => {
      bestEffort(upgrade.done);
      if (from === 0) for (const store of stores) created.createObjectStore(store);
      else bestEffort(takeOver(stores, created, upgrade).catch(() => upgrade.abort()));
    },
    VERSION,
  );
  try {
    await connect().catch(async () => {
      const former = await openDB(databaseName);
      await dropDamaged(former).finally(() => former.close());
      return connect();
    });
    return connect;
  } catch (error) {
    console.warn(`The database ${databaseName} can't be opened`, error);
    return undefined;
  }
}

async function takeOver(stores: readonly string[], created: IDBPDatabase, upgrade: Upgrade) {
  for (const name of stores) {
    const frames: Frame[] = await upgrade.objectStore(name).getAll();
    created.deleteObjectStore(name);
    const store = created.createObjectStore(name);
    const values = new Map(frames.map(({ key, value }) => [key, value]));
    for (const [key, value] of values)
      if (value !== undefined) await store.put(JSON.stringify(value), key);
  }
}
