/*
 * Checks in which column and at what height `Masonry` puts blocks, and where a lead goes among
 * them. The cases about removal and the lead reuse one instance, since `placeLead` depends on the
 * tops of the last `arrange`.
 */
import { expect, it } from "vitest";
import { columnsFor, GAP, Masonry } from "./Masonry";

const blocks = (...heights: [string, number][]) => heights.map(([id, height]) => ({ id, height }));
const FIRST = blocks(["a", 300], ["b", 200], ["c", 200], ["d", 100]);

it.each([
  [390, 2],
  [599, 2],
  [600, 3],
  [899, 3],
  [900, 4],
])("fills %i pixels with %i columns", (width, columns) => {
  expect(columnsFor(width)).toBe(columns);
});

// After a and b the columns end at 304 and 204, so c goes into column 1 and d under a. Both then
// end at 408, which includes the gap below the last block.
it("puts each block under the shortest column", () => {
  const { spots, height } = new Masonry().arrange(FIRST, 2);
  expect(spots).toEqual([
    { column: 0, top: 0 },
    { column: 1, top: 0 },
    { column: 1, top: 200 + GAP },
    { column: 0, top: 300 + GAP },
  ]);
  expect(height).toBe(400 + 2 * GAP);
});

// Without a, b and c both end at 204, and the tie goes to the first column, so d lands in column
// 0.
it("leaves no gap after a removal, and moves nothing when more blocks come", () => {
  const masonry = new Masonry();
  masonry.arrange(FIRST, 2);
  const left = masonry.arrange(FIRST.slice(1), 2).spots;
  expect(left.map(({ column }) => column)).toEqual([0, 1, 0]);
  const more = [...FIRST.slice(1), ...blocks(["e", 900], ["f", 200])];
  expect(masonry.arrange(more, 2).spots.slice(0, 3)).toEqual(left);
});

// With the screen ending at 250, c at 204 is the last block that starts above it, so the lead gets
// index 3. Once arranged it keeps that index, until an unknown first block marks a new list.
it("puts the lead first in a new list, but a late one below the screen, where it stays", () => {
  const masonry = new Masonry();
  expect(masonry.placeLead("lead", FIRST, 250)).toBe(0);
  masonry.arrange(FIRST, 2);
  expect(masonry.placeLead("lead", FIRST, 250)).toBe(3);
  masonry.arrange(FIRST.toSpliced(3, 0, { id: "lead", height: 350 }), 2);
  expect(masonry.placeLead("lead", FIRST, 1000)).toBe(3);
  expect(masonry.placeLead("lead", blocks(["x", 100], ["a", 300]), 1000)).toBe(0);
});
