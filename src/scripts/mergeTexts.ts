/** Words only make sense in their sentence, so that is the least that can change by itself. */
const AFTER_SENTENCE = /(?<=[。！？!?\n])|(?=\n)/;

/** In the prompt of a picture each phrase stands for itself. */
export const BEFORE_PHRASE = /(?=[，,])|(?<=[。！？!?\n])/;

/** A stretch of the former sentences, and what stands in its place now. */
interface Edit {
  readonly from: number;
  readonly to: number;
  readonly sentences: readonly string[];
}

/** Joins two changes of the same text. Where they touch the same sentences, `settled` gives the whole. */
export function mergeTexts(
  base: string,
  mine: string,
  theirs: string,
  settled: () => string,
  border = AFTER_SENTENCE,
): string {
  const former = base.split(border);
  const [first, second] = [theirs, mine]
    .map((text) => editOf(former, text.split(border)))
    .toSorted((one, other) => one.from - other.from || one.to - other.to) as [Edit, Edit];
  const isApart = first.to <= second.from;
  if (!isApart) return settled();
  const [ahead, behind] = addsOnly(second)
    ? [first.sentences, unshared(second, first, former)]
    : [unshared(first, second, former), second.sentences];
  return [
    ...former.slice(0, first.from),
    ...ahead,
    ...former.slice(first.to, second.from),
    ...behind,
    ...former.slice(second.to),
  ].join("");
}

const addsOnly = ({ from, to }: Edit) => from === to;

/**
 * Gives the sentences of an edit, without those at its start that the `other` one has added in the same
 * place. One device has them from the other, so they must not come twice.
 */
function unshared(edit: Edit, other: Edit, former: readonly string[]): readonly string[] {
  const isBeside = edit.from === other.to || edit.to === other.from;
  if (!addsOnly(edit) || !isBeside) return edit.sentences;
  const replaced = former.slice(other.from, other.to);
  const isShared = (sentence: string) =>
    other.sentences.includes(sentence) && !replaced.includes(sentence);
  const start = edit.sentences.findIndex((sentence) => !isShared(sentence));
  return start < 0 ? [] : edit.sentences.slice(start);
}

/** The shortest stretch that explains the new text. */
function editOf(former: readonly string[], sentences: readonly string[]): Edit {
  const shortest = Math.min(former.length, sentences.length);
  const start = sharedStart(former, sentences);
  let end = 0;
  while (end < shortest - start && former.at(-1 - end) === sentences.at(-1 - end)) end++;
  return {
    from: start,
    to: former.length - end,
    sentences: sentences.slice(start, sentences.length - end),
  };
}

function sharedStart(one: readonly string[], other: readonly string[]): number {
  const end = one.findIndex((sentence, index) => sentence !== other[index]);
  return end < 0 ? one.length : end;
}

/** One after the other, unless one holds the other whole. The sentences around them that both have count once. */
export function keepBoth(mine: string, theirs: string): string {
  if (theirs.includes(mine)) return theirs;
  if (mine.includes(theirs)) return mine;
  const others = theirs.split(AFTER_SENTENCE);
  const { from, to, sentences } = editOf(others, mine.split(AFTER_SENTENCE));
  const versions = [others.slice(from, to), sentences].map((version) => version.join(""));
  const both = versions.filter(Boolean).join("\n");
  return [...others.slice(0, from), both, ...others.slice(to)].join("");
}
