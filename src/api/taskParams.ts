/*
 * Turns a parameter given as a record, JSON text or query text into a record; broken JSON gives an
 * empty one.
 */
import { isRecord } from "../kernel/RecordReader";

type Params = Readonly<Record<string, unknown>>;

export function parseTaskParam(value: unknown): Params {
  if (isRecord(value)) return value;
  if (typeof value !== "string") return {};
  // For example, `a=1&b=2` gives "1" and "2", as texts.
  if (!value.trimStart().startsWith("{")) return Object.fromEntries(new URLSearchParams(value));
  try {
    const params: unknown = JSON.parse(value);
    return isRecord(params) ? params : {};
  } catch {
    return {};
  }
}
