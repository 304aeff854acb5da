import type { DmMessage } from "../../../chat/DmMessage";

/** A stretch of a conversation, drawn as one, and left out as one while it is far away. */
export interface MessageBlock {
  readonly key: string;
  readonly messages: readonly DmMessage[];
  /** The message above the first of these. */
  readonly previous: DmMessage | undefined;
}

const LONGEST_BLOCK = 10;

/** A message goes by the same name from the moment it is sent. */
export const keyOf = ({ clientMessageId, id }: DmMessage) => clientMessageId || id;

/**
 * Cuts a conversation where it was cut before, so that messages which come at either end move no other
 * into another block. Blocks in which nothing is new stay the same objects.
 */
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
