/** Made when first needed: the browser takes its time over it, which a start can't spare. */
let segmenter: Intl.Segmenter | undefined;

/** The characters as a reader tells them apart: an emoji made of several signs is one. */
export function charactersOf(text: string): Intl.Segments {
  segmenter ??= new Intl.Segmenter(undefined, { granularity: "grapheme" });
  return segmenter.segment(text);
}
