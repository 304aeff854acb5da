/** A stretch of the former text, and what stands in its place now. By characters, not by code units. */
interface Edit {
  readonly from: number;
  readonly to: number;
  readonly text: readonly string[];
}

/**
 * Joins two changes of the same text. Where they touch the same words, both versions stay, one after
 * the other: nobody's words get lost.
 */
export function mergeTexts(base: string, mine: string, theirs: string): string {
  const former = [...base];
  const [first, second] = [editOf(former, [...theirs]), editOf(former, [...mine])].toSorted(
    (one, other) => one.from - other.from || one.to - other.to,
  ) as [Edit, Edit];
  if (first.to > second.from) return `${theirs}\n${mine}`;
  return [
    ...former.slice(0, first.from),
    ...first.text,
    ...former.slice(first.to, second.from),
    ...second.text,
    ...former.slice(second.to),
  ].join("");
}

/** The shortest stretch that explains the new text. */
function editOf(former: readonly string[], text: readonly string[]): Edit {
  const shortest = Math.min(former.length, text.length);
  let start = 0;
  while (start < shortest && former[start] === text[start]) start++;
  let end = 0;
  while (end < shortest - start && former.at(-1 - end) === text.at(-1 - end)) end++;
  return { from: start, to: former.length - end, text: text.slice(start, text.length - end) };
}
