/**
 * Signs that are only part of a character: accents, skin colours, the other people of a family emoji, half of
 * a flag. Intl.Segmenter is more exact, but takes minutes for the longest texts.
 */
const JOINED = /\u200d.|[\p{M}\p{Emoji_Modifier}]|\p{RI}(?=\p{RI})/gu;

/** Counts characters nearly as the app does. */
export function countCharacters(text: string): number {
  return [...text.replace(JOINED, "")].length;
}
