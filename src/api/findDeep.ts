import { isRecord } from "../kernel/RecordReader";

/**
 * Searches a reply, depth first, for a value under one of the `names`. Write them in lower case: they match
 * any case.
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
