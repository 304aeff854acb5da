/** Finds a text again after it was told, whatever names it was told with. */
export function patternOf(text: string): RegExp {
  const parts = text.split(/\b[A-DN]\b|\{.+?\}/);
  return new RegExp(parts.map(literal).join("[^。]{1,60}?"));
}

/** For a text in a pattern, such as a name, which may have any sign. */
export const literal = (text: string): string => text.replace(/[.*+?^${}()|[\]\\]/g, "\\$&");
