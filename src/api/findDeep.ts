import { isRecord } from "../kernel/RecordReader";

/**
 * Searches a reply, depth first, for a value under one of the `names`, which are in lower case and match any
 * case. The search of an object ends with its first such value, even if `read` can't make sense of that.
 */
export function findDeep<T>(
  value: unknown,
  names: readonly string[],
  read: (found: unknown) => T | undefined,
): T | undefined {
  if (typeof value !== "object" || value === null) return undefined;
  for (const [name, inner] of Object.entries(value)) {
    const isNamed = isRecord(value) && names.includes(name.toLowerCase());
    if (isNamed && (inner ?? "") !== "") return read(inner);
    const found = findDeep(inner, names, read);
    if (found !== undefined) return found;
  }
  return undefined;
}
