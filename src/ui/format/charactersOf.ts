/** Created on first use, since that is slow and would delay the start of the app. */
let segmenter: Intl.Segmenter | undefined;

/** The characters as a reader counts them: an emoji made of several code points is one. */
export function charactersOf(text: string): Intl.Segments {
  segmenter ??= new Intl.Segmenter(undefined, { granularity: "grapheme" });
  return segmenter.segment(text);
}
