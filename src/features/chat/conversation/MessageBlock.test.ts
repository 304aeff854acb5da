import { expect, it } from "vitest";
import type { DmMessage } from "../../../chat/DmMessage";
import { blocksOf } from "./MessageBlock";

const message = (id: number) => ({ id: String(id), clientMessageId: "" }) as DmMessage;
const messages = (from: number, to: number) =>
  Array.from({ length: to - from }, (_, index) => message(from + index));

it("moves no message into another block when some come at either end", () => {
  const middle = messages(100, 145);
  const before = blocksOf(middle, []);
  const after = blocksOf([...messages(50, 100), ...middle, ...messages(145, 150)], before);

  // The first of them got a neighbour, and the last was not full.
  expect(after).toEqual(expect.arrayContaining(before.slice(1, -1)));
  expect(after.map(({ key }) => key)).toEqual(expect.arrayContaining(before.map(({ key }) => key)));
  expect(after.flatMap((block) => block.messages.map(({ id }) => Number(id)))).toEqual(
    Array.from({ length: 100 }, (_, index) => 50 + index),
  );
});
