import { isRecord } from "../kernel/RecordReader";

/** Searches depth first. Write the `names` in lower case: they match any case. */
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

/**
 * Searches depth first for a text, but not in lists. The first one in the record's order counts, whichever of
 * the `names` it has.
 */
export function findText(value: unknown, ...names: string[]): string | undefined {
  if (!isRecord(value)) return undefined;
  for (const [name, inner] of Object.entries(value)) {
    const isNamed = names.includes(name.toLowerCase()) && typeof inner !== "object";
    const found = isNamed ? String(inner ?? "") : findText(inner, ...names);
    if (found) return found;
  }
  return undefined;
}
