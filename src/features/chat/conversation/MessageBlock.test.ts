import { expect, it } from "vitest";
import type { DmMessage } from "../../../chat/DmMessage";
import { blocksOf } from "./MessageBlock";

const message = (id: number) => ({ id: String(id), clientMessageId: "" }) as DmMessage;
const messages = (from: number, to: number) =>
  Array.from({ length: to - from }, (_, index) => message(from + index));

it("keeps messages in their blocks when others are added at either end", () => {
  const middle = messages(100, 145);
  const before = blocksOf(middle, []);
  const after = blocksOf([...messages(50, 100), ...middle, ...messages(145, 150)], before);

  // The first block has a new message above it, and the last one wasn't full, so these two may change.
  expect(after).toEqual(expect.arrayContaining(before.slice(1, -1)));
  expect(after.map(({ key }) => key)).toEqual(expect.arrayContaining(before.map(({ key }) => key)));
  expect(after.flatMap((block) => block.messages.map(({ id }) => Number(id)))).toEqual(
    Array.from({ length: 100 }, (_, index) => 50 + index),
  );
});
