import { charactersOf } from "./charactersOf";

/**
 * Characters that may combine with the one before them, together with that one. Latin and Chinese ones never
 * do.
 */
const UNCLEAR =
  /[^]?[^\x20-\x7e\u3001-\u3029\u3041-\u3096\u30a1-\u30fa\u4e00-\u9fff\uff01-\uff5e\u2013-\u201d\u2026]+/g;

/** Counts the characters as a reader does. Only the unclear ones go through the segmenter, which is slow. */
export function countCharacters(text: string): number {
  let count = text.length;
  for (const [signs] of text.matchAll(UNCLEAR))
    count += [...charactersOf(signs)].length - signs.length;
  return count;
}
