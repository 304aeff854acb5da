import { countCharacters } from "../format/countCharacters";

/** Tells what is wrong with a text that must be filled in. `name` is what the person calls it. */
export function textMistake(name: string, text: string, longest: number): string | undefined {
  if (!text.trim()) return `请输入${name}`;
  return countCharacters(text) > longest ? `${name}不能超过${longest}个字` : undefined;
}
