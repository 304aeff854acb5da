const SCRIPTS_WITHOUT_SPACES = /[\p{Script=Han}\p{Script=Hiragana}\p{Script=Katakana}]/gu;
const BETWEEN_WORDS = /[^\p{L}\p{M}\p{N}]+/u;

/**
 * Chinese has no spaces to tell words by. With each character as a word, a search term is a run of
 * words, and one or two characters are found as fast as many.
 */
export function spaced(text: string): string {
  return text.normalize("NFKC").replace(SCRIPTS_WITHOUT_SPACES, " $& ");
}

/** What a person typed, taken apart at spaces and signs. */
export function wordsIn(keyword: string): string[] {
  const words = keyword.normalize("NFKC").toLowerCase().split(BETWEEN_WORDS);
  return [...new Set(words)].filter(Boolean);
}

const segmenter = new Intl.Segmenter("zh", { granularity: "word" });

/** The same, with the Chinese words told apart that were typed in a row. */
export function singleWordsIn(keyword: string): string[] {
  const words = wordsIn(keyword).flatMap((word) => [...segmenter.segment(word)]);
  return [...new Set(words.map(({ segment }) => segment))];
}

/** One of these words as a query: its characters in a row, perhaps not typed to the end. */
export const queryFor = (word: string) => `"${spaced(word)}"*`;
