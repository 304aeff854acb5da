const segmenter = new Intl.Segmenter(undefined, { granularity: "grapheme" });

/** Counts as a reader does: an emoji made of several signs is one character. */
export function countCharacters(text: string): number {
  return [...segmenter.segment(text)].length;
}
