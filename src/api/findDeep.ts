import { isRecord } from "../kernel/RecordReader";

const isObject = (value: unknown): value is object => typeof value === "object" && value !== null;

/**
 * Searches depth first, in the record's order, for the first value that `read` can use. Write the `names` in
 * lower case: they match any case.
 */
export function findDeep<T>(
  value: unknown,
  names: readonly string[],
  read: (found: unknown) => T | undefined,
  isSearched = isObject,
): T | undefined {
  if (!isSearched(value)) return undefined;
  for (const [name, inner] of Object.entries(value)) {
    const own = names.includes(name.toLowerCase()) ? read(inner) : undefined;
    const found = own ?? findDeep(inner, names, read, isSearched);
    if (found !== undefined) return found;
  }
  return undefined;
}

/** Like `findDeep`, for a text. Leaves out lists. */
export const findText = (value: unknown, ...names: string[]): string | undefined =>
  findDeep(value, names, textOf, isRecord);

export const textOf = (value: unknown): string | undefined =>
  typeof value === "object" ? undefined : String(value ?? "") || undefined;
