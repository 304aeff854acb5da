import { charactersOf } from "./charactersOf";

/** The beginning of a text, as long as a reader would count. */
export function firstCharacters(text: string, count: number): string {
  // No character is shorter than one unit.
  if (text.length <= count) return text;
  let left = count;
  for (const { index } of charactersOf(text)) if (left-- === 0) return text.slice(0, index);
  return text;
}
