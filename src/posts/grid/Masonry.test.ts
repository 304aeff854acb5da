import { expect, it } from "vitest";
import { columnsFor, GAP, Masonry } from "./Masonry";

const blocks = (...heights: [string, number][]) => heights.map(([id, height]) => ({ id, height }));
const columnsOf = ({ spots }: ReturnType<Masonry["arrange"]>) => spots.map(({ column }) => column);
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

it("moves no block sideways when something comes in above, and begins anew with another list", () => {
  const masonry = new Masonry();
  masonry.arrange(FIRST, 2);
  const lead = blocks(["campaign", 350]);
  expect(columnsOf(masonry.arrange([...lead, ...FIRST], 2))).toEqual([0, 0, 1, 1, 0]);

  const others = blocks(["d", 100], ["x", 100], ["a", 100]);
  expect(columnsOf(masonry.arrange(others, 2))).toEqual([0, 1, 0]);
});
