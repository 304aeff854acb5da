import { charactersOf } from "./countCharacters";

/** The first `count` characters of a text, as a reader counts them. */
export function firstCharacters(text: string, count: number): string {
  // Every character has at least one code unit.
  if (text.length <= count) return text;
  let left = count;
  for (const { index } of charactersOf(text)) if (left-- === 0) return text.slice(0, index);
  return text;
}
