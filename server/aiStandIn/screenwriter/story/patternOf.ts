export const ANY_WORDS = "[^。]{1,60}?";

/** Matches a ready-made text with words in place of letters such as "A" and of "{地点}". */
export function patternOf(text: string): RegExp {
  const parts = text.split(/\b[A-DN]\b|\{.+?\}/);
  return new RegExp(parts.map(literal).join(ANY_WORDS));
}

export const literal = (text: string): string => text.replace(/[.*+?^${}()|[\]\\]/g, "\\$&");
