/*
 * Opens all boxes on the main database or a substitute. Once the main one works, values left in
 * the spare one are merged into it in the background. The spare is deleted last, so a failure
 * midway leaves its values for another try.
 */
import { deleteDB } from "idb";
import { bestEffort } from "../kernel/bestEffort";
import { isRecord } from "../kernel/RecordReader";
import type { Box } from "./Box";
import { connectBoxes } from "./connectBoxes";

/**
 * The boxes share one database. If it can't be opened, they use a spare one, or else keep their values only
 * in memory.
 */
export async function openBoxes(databaseName: string, boxes: readonly Box[]): Promise<void> {
  const names = boxes.map(({ name }) => name);
  const spareName = `${databaseName}_spare`;
  const database = await connectBoxes(databaseName, names);
  const instead = database ?? (await connectBoxes(spareName, names));
  // A box that fails to open falls back to opening without a database, and doesn't hold up the
  // others.
  await Promise.all(boxes.map((box) => box.open(instead).catch(() => box.open())));
  if (database) bestEffort(bringBackFromSpare(spareName, boxes));
}

async function bringBackFromSpare(spareName: string, boxes: readonly Box[]): Promise<void> {
  const databases = await indexedDB.databases();
  // Connecting would create a missing spare, so this looks for it first.
  if (!databases.some(({ name }) => name === spareName)) return;
  const names = boxes.map(({ name }) => name);
  const spare = await connectBoxes(spareName, names);
  if (!spare) return;
  for (const box of boxes) {
    const [keys, texts] = await spare.read(box.name, (store) =>
      Promise.all([store.getAllKeys(), store.getAll()]),
    );
    // Keys and texts come in the same key order, so one index fits both.
    await box.changeAll(keys.map(String), (values) =>
      values.map((value, index) => join(value, JSON.parse(texts[index]))),
    );
  }
  await spare.close();
  await deleteDB(spareName);
}

/**
 * The main value wins unless it is undefined. Lists are merged by id: [2, 3] with a spare [1, 2]
 * gives the spare's 1, then the main 2 and 3.
 */
function join(value: unknown, spare: unknown): unknown {
  if (value === undefined) return spare;
  if (!isList(value) || !isList(spare)) return value;
  const ids = new Set(value.map(({ id }) => id));
  return [...spare.filter(({ id }) => !ids.has(id)), ...value];
}

/**
 * An empty array counts as a list too.
 */
const isList = (value: unknown): value is { readonly id: unknown }[] =>
  Array.isArray(value) && value.every((item) => isRecord(item) && item.id !== undefined);
