import { charactersOf } from "./charactersOf";

/** Signs that may belong to the one before them, which comes along. Plain letters, Chinese among them, never do. */
const UNCLEAR =
  /[^]?[^\x20-\x7e\u3001-\u3029\u3041-\u3096\u30a1-\u30fa\u4e00-\u9fff\uff01-\uff5e\u2013-\u201d\u2026]+/g;

/** Counts as a reader does, quickly enough for a long text. */
export function countCharacters(text: string): number {
  let count = text.length;
  for (const [signs] of text.matchAll(UNCLEAR))
    count += [...charactersOf(signs)].length - signs.length;
  return count;
}
