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

export function itemsIn(reply: unknown): readonly unknown[] {
  return find(reply) ?? [];
}

function find(value: unknown): readonly unknown[] | undefined {
  if (Array.isArray(value)) return value;
  if (!isRecord(value)) return undefined;
  for (const name of NAMES) {
    const found = find(value[name]);
    if (found) return found;
  }
  return undefined;
}
