import type { Fields } from "./Fields";

const LONGEST_PAGE = 100;

/** The part of a list that the caller asks for, as "page" from 1 and "size". */
export function pageOf<T>(all: readonly T[], body: Fields, defaultSize = 20) {
  const page = body.optionalInteger("page", { min: 1, max: 1_000_000 }) ?? 1;
  const size = body.optionalInteger("size", { min: 1, max: LONGEST_PAGE }) ?? defaultSize;
  return { items: all.slice((page - 1) * size, page * size), page, size, total: all.length };
}
