import type { Fields } from "./Fields";

const LONGEST_PAGE = 100;
/** The app asks for no more posts at once. To read many long articles would hold up everybody. */
const MOST_POSTS = 20;

export interface AskedPage {
  /** Counted from 1. */
  readonly page: number;
  readonly size: number;
}

export function askedPage(body: Fields, defaultSize = 20): AskedPage {
  const page = body.optionalInteger("page", { min: 1, max: 1_000_000 }) ?? 1;
  const size = body.optionalInteger("size", { min: 1, max: LONGEST_PAGE }) ?? defaultSize;
  return { page, size };
}

export function askedPosts(body: Fields, defaultSize?: number): AskedPage {
  const { page, size } = askedPage(body, defaultSize);
  return { page, size: Math.min(size, MOST_POSTS) };
}

export function pageOf<T>(all: readonly T[], body: Fields, defaultSize = 20) {
  const { page, size } = askedPage(body, defaultSize);
  return { items: all.slice((page - 1) * size, page * size), page, size, total: all.length };
}
