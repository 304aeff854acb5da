/*
 * Runs each ticket number through `prizeOf` and compares the count per prize with its `chances`.
 */
import { expect, it } from "vitest";
import { PRIZES, prizeOf, TICKETS } from "./Lottery";

it("gives each prize as many tickets as the table says", () => {
  const drawn = Array.from({ length: TICKETS }, (_, ticket) => prizeOf(ticket));
  for (const prize of PRIZES)
    expect(drawn.filter((each) => each === prize)).toHaveLength(prize.chances);
});
