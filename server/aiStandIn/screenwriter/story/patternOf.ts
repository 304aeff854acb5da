/** A pattern that finds a ready-made text in a script, whatever names stand in place of its letters. */
export function patternOf(text: string): RegExp {
  const parts = text.split(/\b[A-DN]\b|\{.+?\}/);
  return new RegExp(parts.map(literal).join("[^。]{1,60}?"));
}

/** Escapes a text, such as a name, for use in a regular expression. */
export const literal = (text: string): string => text.replace(/[.*+?^${}()|[\]\\]/g, "\\$&");
