import type { DmMessage } from "../../../chat/DmMessage";

/** A few successive messages. Far from the screen, they aren't drawn. */
export interface MessageBlock {
  readonly key: string;
  readonly messages: readonly DmMessage[];
  readonly previous: DmMessage | undefined;
}

const LONGEST_BLOCK = 10;

/** Returns a key that an own message keeps after it is sent, if the server returns its `clientMessageId`. */
export const keyOf = ({ clientMessageId, id }: DmMessage) => clientMessageId || id;

/** Unchanged blocks stay the same objects. */
export function blocksOf(
  messages: readonly DmMessage[],
  former: readonly MessageBlock[],
): MessageBlock[] {
  const known = new Map(former.map((block) => [block.key, block]));
  const starts: number[] = [];
  for (const [index, message] of messages.entries()) {
    const length = index - (starts.at(-1) ?? -Infinity);
    if (length >= LONGEST_BLOCK || known.has(keyOf(message))) starts.push(index);
  }

  return starts.map((start, at) => {
    const block = {
      key: keyOf(messages[start]!),
      messages: messages.slice(start, starts[at + 1]),
      previous: messages[start - 1],
    };
    const same = known.get(block.key);
    return same && isSame(same, block) ? same : block;
  });
}

const isSame = (one: MessageBlock, other: MessageBlock) =>
  one.previous === other.previous &&
  one.messages.length === other.messages.length &&
  one.messages.every((message, index) => message === other.messages[index]);
