/**
 * Splits text into trimmed sentences that keep their end marks, and drops pieces without letters.
 */
export const sentencesOf = (text: string): string[] =>
  (text.match(/[^。！？!?\n]+[。！？!?]*/g) ?? [])
    .map((sentence) => sentence.trim())
    .filter((sentence) => /\p{L}/u.test(sentence));

export const asSentence = (text: string): string =>
  /[。！？!?]”?$/.test(text) ? text : `${text}。`;
