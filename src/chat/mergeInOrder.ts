import type { DmMessage } from "./DmMessage";

interface Merged {
  /** The known list itself when there is no news. */
  readonly all: readonly DmMessage[];
  /** What wasn't known before, or not so. */
  readonly news: readonly DmMessage[];
}

/**
 * Joins two lists that are ordered by place, in one pass over what overlaps. Of two messages in the same
 * place the later counts.
 */
export function mergeInOrder(known: readonly DmMessage[], arriving: readonly DmMessage[]): Merged {
  const start = known.findLastIndex(({ seq }) => seq < (arriving[0]?.seq ?? 0)) + 1;
  const merged: DmMessage[] = [];
  const news: DmMessage[] = [];
  let at = start;
  for (const message of arriving) {
    while (at < known.length && known[at]!.seq < message.seq) merged.push(known[at++]!);
    const former = known[at]?.seq === message.seq ? known[at++] : undefined;
    const isSame = former !== undefined && former.readAt?.getTime() === message.readAt?.getTime();
    if (!isSame) news.push(message);
    merged.push(isSame ? former : message);
  }
  if (news.length === 0) return { all: known, news };
  return { all: [...known.slice(0, start), ...merged, ...known.slice(at)], news };
}
