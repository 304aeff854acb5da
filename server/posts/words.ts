const SCRIPTS_WITHOUT_SPACES = /[\p{Script=Han}\p{Script=Hiragana}\p{Script=Katakana}]/gu;

/**
 * Chinese has no spaces to tell words by. With each character as a word, a search term is a run of
 * words, and one or two characters are found as fast as many.
 */
export function spaced(text: string): string {
  return text.replace(SCRIPTS_WITHOUT_SPACES, " $& ");
}

/** The term as a query: all of it in a row, the last word perhaps not typed to its end. */
export function queryFor(keyword: string): string {
  return `"${spaced(keyword).replaceAll('"', " ").replaceAll("\0", " ")}"*`;
}
