/*
 * Merges a batch of messages into the list already held and tells which of them are new or
 * changed. Two lists in ascending `seq` are merged in one pass; if any message has a `seq` below
 * 1, they are matched by id and sorted instead. When nothing is new, the result holds the very
 * `known` array that was passed in.
 */
import { compareDmMessages } from "../api/directMessages";
import type { DmMessage } from "./DmMessage";

interface Merged {
  readonly all: readonly DmMessage[];
  readonly news: readonly DmMessage[];
}

export function mergeInOrder(known: readonly DmMessage[], arriving: readonly DmMessage[]): Merged {
  if (known.some(hasNoNumber) || arriving.some(hasNoNumber)) return mergeById(known, arriving);
  // With 1, 2, 4 known and 2, 3 arriving, `start` is 1: message 1 stays in front, 2 and 3 are
  // merged, and 4 is added from `at` on.
  const start = known.findLastIndex(({ seq }) => seq < (arriving[0]?.seq ?? 0)) + 1;
  const merged: DmMessage[] = [];
  const news: DmMessage[] = [];
  let at = start;
  for (const message of arriving) {
    while (at < known.length && known[at]!.seq < message.seq) merged.push(known[at++]!);
    const former = known[at]?.seq === message.seq ? known[at++] : undefined;
    const isKnown = isSame(former, message);
    if (!isKnown) news.push(message);
    merged.push(isKnown ? former! : message);
  }
  if (news.length === 0) return { all: known, news };
  return { all: [...known.slice(0, start), ...merged, ...known.slice(at)], news };
}

const hasNoNumber = ({ seq }: DmMessage) => seq < 1;

/**
 * A known message whose `readAt` differs counts as news too, so a read receipt gets through.
 */
const isSame = (former: DmMessage | undefined, message: DmMessage): boolean =>
  former?.seq === message.seq && former.readAt?.getTime() === message.readAt?.getTime();

function mergeById(known: readonly DmMessage[], arriving: readonly DmMessage[]): Merged {
  const all = new Map(known.map((message) => [message.id, message]));
  const news = arriving.filter((message) => !isSame(all.get(message.id), message));
  if (news.length === 0) return { all: known, news };
  for (const message of news) all.set(message.id, message);
  return { all: [...all.values()].toSorted(compareDmMessages), news };
}
