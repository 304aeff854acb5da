import type { DmMessage } from "./DmMessage";

/**
 * Joins two lists that are ordered by place, in one pass over what overlaps. Of two messages in the same
 * place the later news counts. Without any news the known list itself comes back.
 */
export function mergeInOrder(
  known: readonly DmMessage[],
  news: readonly DmMessage[],
): readonly DmMessage[] {
  const [first, last] = [news[0], news.at(-1)];
  if (!first || !last) return known;
  const start = known.findLastIndex(({ seq }) => seq < first.seq) + 1;
  const merged: DmMessage[] = [];
  let at = start;
  let isNews = false;
  for (const message of news) {
    while (at < known.length && known[at]!.seq < message.seq) merged.push(known[at++]!);
    const former = known[at]?.seq === message.seq ? known[at++] : undefined;
    const isSame = former !== undefined && former.readAt?.getTime() === message.readAt?.getTime();
    merged.push(isSame ? former : message);
    isNews ||= !isSame;
  }
  return isNews ? [...known.slice(0, start), ...merged, ...known.slice(at)] : known;
}
