/** Finds a text again after it was told, whatever names it was told with. */
export function patternOf(text: string): RegExp {
  const parts = text.split(/\b[A-DN]\b|\{.+?\}/);
  return new RegExp(
    parts.map((part) => part.replace(/[.*+?^${}()|[\]\\]/g, "\\$&")).join("[^。]{1,60}?"),
  );
}
