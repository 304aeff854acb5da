/**
 * Signs that join the character before them: accents, skin colours, the other people of a family emoji, half
 * of a flag. Intl.Segmenter is more exact, but takes minutes for the longest texts.
 */
const JOINED = /\u200d.|[\p{M}\p{Emoji_Modifier}]|\p{RI}(?=\p{RI})/gu;

/** Counts the characters that a reader sees, nearly as the app does while somebody types. */
export function countCharacters(text: string): number {
  return [...text.replace(JOINED, "")].length;
}
