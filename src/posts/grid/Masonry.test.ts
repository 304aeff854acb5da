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

it("places all later blocks anew after an insertion, or if a removal leaves one column half empty", () => {
  const works = new Masonry();
  const [newest, newer, old] = blocks(["newest", 300], ["newer", 300], ["old", 300]);
  works.arrange([old!], 2);
  expect(columnsOf(works.arrange([newer!, old!], 2))).toEqual([0, 1]);
  expect(columnsOf(works.arrange([newest!, newer!, old!], 2))).toEqual([0, 1, 0]);
  expect(columnsOf(works.arrange([newest!, old!], 2))).toEqual([0, 1]);
});

it("moves no block to another column after a removal", () => {
  const masonry = new Masonry();
  const all = [...FIRST, ...blocks(["e", 300], ["f", 200])];
  expect(columnsOf(masonry.arrange(all, 2))).toEqual([0, 1, 1, 0, 0, 1]);
  expect(columnsOf(masonry.arrange(all.slice(1), 2))).toEqual([1, 1, 0, 0, 1]);
});

it("puts the lead first in a new list, but a late one below the screen, where it stays", () => {
  const masonry = new Masonry();
  expect(masonry.placeLead("lead", FIRST, 250)).toBe(0);
  masonry.arrange(FIRST, 2);
  expect(masonry.placeLead("lead", FIRST, 250)).toBe(3);
  masonry.arrange(FIRST.toSpliced(3, 0, { id: "lead", height: 350 }), 2);
  expect(masonry.placeLead("lead", FIRST, 1000)).toBe(3);
  expect(masonry.placeLead("lead", blocks(["x", 100], ["a", 300]), 1000)).toBe(0);
});
