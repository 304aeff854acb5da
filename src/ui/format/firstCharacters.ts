import { charactersOf } from "./countCharacters";

export function firstCharacters(text: string, count: number): string {
  // A text never has more characters than its `length`.
  if (text.length <= count) return text;
  let left = count;
  for (const { index } of charactersOf(text)) if (left-- === 0) return text.slice(0, index);
  return text;
}
