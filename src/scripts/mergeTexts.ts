import { diffComm, diffIndices } from "node-diff3";

/**
 * Splits a text into sentences, the smallest units that are merged, since single words only make sense in
 * theirs.
 */
const AFTER_SENTENCE = /(?<=[。！？!?\n])|(?=\n)/;

/** Splits the prompt of a picture into phrases, each of which makes sense by itself. */
export const BEFORE_PHRASE = /(?=[，,])|(?<=[。！？!?\n])/;

/** Merges two changed versions of a text. Where both have changed the same sentences, `settle` decides. */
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
  /** The two versions of each stretch, which differ where both changed the same sentences. */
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

/** Lists what has replaced each former sentence and, in the gaps around it, what was added. */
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
      // The other side has this new sentence, too. So it was added, and doesn't replace its neighbour.
      if (shared.has(sentence) && !known.has(sentence)) place = 2 * next;
      else if (next < from + length) place = 2 * next++ + 1;
      places[place] += sentence;
    }
  }
  return places;
}

/** Joins two lists of sentences. Those that both have are taken once. */
const union = (first: readonly string[], second: readonly string[]) =>
  diffComm(first, second)
    .flatMap(({ common, buffer1, buffer2 }) => common ?? [...buffer1, ...buffer2])
    .join("");

/** Puts both texts one below the other, or returns only the longer one if it contains the other. */
export function keepBoth(mine: string, theirs: string): string {
  if (theirs.includes(mine)) return theirs;
  if (mine.includes(theirs)) return mine;
  return `${theirs}\n${mine}`;
}
