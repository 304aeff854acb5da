/**
 * What joins the letter before it: accents, skin colours, the rest of a family, half a flag.
 * Intl.Segmenter would know better, but takes minutes for the longest texts.
 */
const JOINED = /\u200d.|[\p{M}\p{Emoji_Modifier}]|\p{RI}(?=\p{RI})/gu;

/** Counts as a reader does, and as the app does while somebody types. */
export function countCharacters(text: string): number {
  return [...text.replace(JOINED, "")].length;
}
