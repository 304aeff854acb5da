import { firstCharacters } from "./firstCharacters";

const MOST_NAMED = 3;
const LONGEST_NAME = 20;

/** Such as “雨夜”、“旧信”, for a question about them. Of many it names the first, and none without a word. */
export function listNames(names: readonly string[]): string {
  const shown = names
    .map((name) => name.trim())
    .filter(Boolean)
    .slice(0, MOST_NAMED)
    .map(quote);
  return shown.join("、") + (shown.length > 0 && shown.length < names.length ? "等" : "");
}

function quote(name: string): string {
  const beginning = firstCharacters(name, LONGEST_NAME);
  return `“${beginning}${beginning === name ? "" : "…"}”`;
}
