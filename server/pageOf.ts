import type { Fields } from "./Fields";

export interface AskedPage {
  /** Counted from 1. */
  readonly page: number;
  readonly size: number;
}

/** `most` is the largest page that the app asks for. Longer ones could hold up everybody. */
export function askedPage(body: Fields, most = 20): AskedPage {
  const page = body.optionalInteger("page", { min: 1, max: 1_000_000 }) ?? 1;
  const size = body.optionalInteger("size", { min: 1, max: most }) ?? most;
  return { page, size };
}

export function pageOf<T>(all: readonly T[], body: Fields, most = 20) {
  const { page, size } = askedPage(body, most);
  return { items: all.slice((page - 1) * size, page * size), page, size, total: all.length };
}
