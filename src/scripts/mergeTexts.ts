import { diffComm, diffIndices } from "node-diff3";

/** Splits a text into sentences, since words from two versions of a sentence may make no sense together. */
const AFTER_SENTENCE = /(?<=[。！？!?\n])|(?=\n)/;

/** Splits the prompt of a picture or clip into phrases. */
export const BEFORE_PHRASE = /(?=[，,])|(?<=[。！？!?\n])/;

export function mergeTexts(
  base: string,
  mine: string,
  theirs: string,
  settle: (mine: string, theirs: string) => string,
  border = AFTER_SENTENCE,
): string {
  const split = (text: string) => text.split(border);
  const [former, ours, others] = [split(base), split(mine), split(theirs)] as const;
  const [myPlaces, theirPlaces] = [placesOf(former, ours, others), placesOf(former, others, ours)];
  /**
   * The text in pieces, each in both versions. The versions differ only where both sides changed the same
   * sentences.
   */
  const versions: [mine: string, theirs: string][] = [];
  const agree = (text: string) => versions.push([text, text]);
  for (const [at, was] of withGaps(former).entries()) {
    const [my, their] = [myPlaces[at]!, theirPlaces[at]!];
    const last = versions.at(-1);
    if (!my && !their) continue;
    if (my === was || my === their) agree(their);
    else if (their === was) agree(my);
    else if (isGap(at)) agree(union(split(their), split(my)));
    else if (!last || last[0] === last[1]) versions.push([my, their]);
    else versions[versions.length - 1] = [last[0] + my, last[1] + their];
  }
  return versions.map(([my, their]) => (my === their ? my : settle(my, their))).join("");
}

const withGaps = (sentences: readonly string[]): string[] => [
  "",
  ...sentences.flatMap((sentence) => [sentence, ""]),
];

const isGap = (place: number) => place % 2 === 0;

/**
 * For the `former` sentences A and B, returns five texts: what was added before A, what A has become, what
 * was added between them, what B has become, and what was added after B.
 */
function placesOf(
  former: readonly string[],
  sentences: readonly string[],
  others: readonly string[],
): string[] {
  const places = withGaps(former);
  const [known, shared] = [new Set(former), new Set(others)];
  for (const { buffer1, buffer2Content: changed } of diffIndices(former, sentences)) {
    const [from, length] = buffer1;
    for (let at = from; at < from + length; at++) places[2 * at + 1] = "";
    let next = from;
    let place = 2 * from;
    for (const sentence of changed) {
      if (shared.has(sentence) && !known.has(sentence)) place = 2 * next;
      else if (next < from + length) place = 2 * next++ + 1;
      places[place] += sentence;
    }
  }
  return places;
}

const union = (first: readonly string[], second: readonly string[]) =>
  diffComm(first, second)
    .flatMap(({ common, buffer1, buffer2 }) => common ?? [...buffer1, ...buffer2])
    .join("");

export function keepBoth(mine: string, theirs: string): string {
  if (theirs.includes(mine)) return theirs;
  if (mine.includes(theirs)) return mine;
  return `${theirs}\n${mine}`;
}
