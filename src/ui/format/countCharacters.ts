/** Created on first use, since creating it is slow. */
let segmenter: Intl.Segmenter | undefined;

/** The characters as a reader counts them: an emoji made of several code points is one. */
export function charactersOf(text: string): Intl.Segments {
  segmenter ??= new Intl.Segmenter(undefined, { granularity: "grapheme" });
  return segmenter.segment(text);
}

/**
 * Matches characters that may be part of a longer one, such as an accent or parts of an emoji, and the
 * character before them.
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
