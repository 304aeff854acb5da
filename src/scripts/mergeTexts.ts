import { diffComm, diffIndices } from "node-diff3";

/** Words only make sense in their sentence, so that is the least that can change by itself. */
const AFTER_SENTENCE = /(?<=[。！？!?\n])|(?=\n)/;

/** In the prompt of a picture each phrase stands for itself. */
export const BEFORE_PHRASE = /(?=[，,])|(?<=[。！？!?\n])/;

/** Joins two changes of the same text. Where both changed the same sentences, `settle` gives what stands there. */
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

/** What stands in the place of each former sentence and, in the gaps around it, what was added. */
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
      // One device has it from the other: it was added, whatever was changed beside it.
      if (shared.has(sentence) && !known.has(sentence)) place = 2 * next;
      else if (next < from + length) place = 2 * next++ + 1;
      places[place] += sentence;
    }
  }
  return places;
}

/** What both have counts once. */
const union = (first: readonly string[], second: readonly string[]) =>
  diffComm(first, second)
    .flatMap(({ common, buffer1, buffer2 }) => common ?? [...buffer1, ...buffer2])
    .join("");

/** One after the other, unless one holds the other whole. */
export function keepBoth(mine: string, theirs: string): string {
  if (theirs.includes(mine)) return theirs;
  if (mine.includes(theirs)) return mine;
  return `${theirs}\n${mine}`;
}
