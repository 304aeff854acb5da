/** Made when first needed: the browser takes its time over it, which a start can't spare. */
let segmenter: Intl.Segmenter | undefined;

/** The beginning of a text, counted as a reader counts: an emoji made of several signs is one character. */
export function firstCharacters(text: string, count: number): string {
  // No character is shorter than one unit.
  if (text.length <= count) return text;
  segmenter ??= new Intl.Segmenter(undefined, { granularity: "grapheme" });
  let left = count;
  for (const { index } of segmenter.segment(text)) if (left-- === 0) return text.slice(0, index);
  return text;
}
