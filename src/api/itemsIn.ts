/*
 * Finds the list in a reply, however deeply it is wrapped.
 */
import { isRecord } from "../kernel/RecordReader";

const NAMES = [
  "items",
  "list",
  "records",
  "rows",
  "message_list_list",
  "message_list",
  "messageList",
  "data",
  "page",
];

export const itemsIn = (reply: unknown): readonly unknown[] => find(reply, () => []) ?? [];

/** Also finds a list under any other name. */
export const anyItemsIn = (reply: unknown): readonly unknown[] => find(reply, Object.keys) ?? [];

/**
 * Searches depth first in the order of the names: `{ data: { rows: [1] } }` gives `[1]` by way of
 * "data" and "rows". An empty list ends the search too, since an array is truthy.
 */
function find(
  value: unknown,
  otherNames: (record: object) => readonly string[],
): readonly unknown[] | undefined {
  if (Array.isArray(value)) return value;
  if (!isRecord(value)) return undefined;
  for (const name of [...NAMES, ...otherNames(value)]) {
    const found = find(value[name], otherNames);
    if (found) return found;
  }
  return undefined;
}
