/** Stands for a name in the patterns of `patternOf`. */
export const ANY_WORDS = "[^。]{1,60}?";

/** Matches a ready-made text, with any words in place of letters such as "A" and of "{地点}". */
export function patternOf(text: string): RegExp {
  const parts = text.split(/\b[A-DN]\b|\{.+?\}/);
  return new RegExp(parts.map(literal).join(ANY_WORDS));
}

/** Escapes a text, such as a name, for use in a regular expression. */
export const literal = (text: string): string => text.replace(/[.*+?^${}()|[\]\\]/g, "\\$&");
