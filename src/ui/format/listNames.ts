/*
 * Quotes the first three names that aren't blank, and cuts each after twenty characters.
 */
import { firstCharacters } from "./firstCharacters";

const MOST_NAMED = 3;
const LONGEST_NAME = 20;

/** Lists names for a question, as in “雨夜”、“旧信”. */
export function listNames(names: readonly string[]): string {
  const shown = names
    .map((name) => name.trim())
    .filter(Boolean)
    .slice(0, MOST_NAMED)
    .map(quote);
  // 等 tells that there are more names than those shown. Without a name to show, the text stays
  // empty.
  return shown.join("、") + (shown.length > 0 && shown.length < names.length ? "等" : "");
}

function quote(name: string): string {
  const beginning = firstCharacters(name, LONGEST_NAME);
  return `“${beginning}${beginning === name ? "" : "…"}”`;
}
