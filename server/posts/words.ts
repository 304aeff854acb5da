const SCRIPTS_WITHOUT_SPACES = /[\p{Script=Han}\p{Script=Hiragana}\p{Script=Katakana}]/gu;
const BETWEEN_WORDS = /[^\p{L}\p{M}\p{N}]+/u;

/** Leaves out the addresses of an article's pictures, which stand on lines of their own. */
export const withoutAddresses = (text: string) => text.replace(/^(https?:\/)?\/\S+$/gm, "");

/** Puts spaces around each Chinese character, so that the search index takes it for a word. */
export function spaced(text: string): string {
  return text.normalize("NFKC").replace(SCRIPTS_WITHOUT_SPACES, " $& ");
}

export function wordsIn(keyword: string): string[] {
  const words = keyword.normalize("NFKC").toLowerCase().split(BETWEEN_WORDS);
  return [...new Set(words)].filter(Boolean);
}

const segmenter = new Intl.Segmenter("zh", { granularity: "word" });

/** Splits a search at spaces and punctuation, and Chinese text also into its words. */
export function singleWordsIn(keyword: string): string[] {
  const words = wordsIn(keyword).flatMap((word) => [...segmenter.segment(word)]);
  return [...new Set(words.map(({ segment }) => segment))];
}

/** Finds Chinese characters in a row, and other words by their beginning: "cam" finds "camera". */
export const queryFor = (word: string) => `"${spaced(word)}"*`;
