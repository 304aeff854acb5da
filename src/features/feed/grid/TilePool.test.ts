/*
 * Drives a `TilePool` with frames that the test runs by hand, to check which tiles it draws at
 * once, which it leaves for later frames, and that it reuses its slots.
 */
import { beforeEach, expect, it, vi } from "vitest";
import { TilePool } from "./TilePool";

const SCREEN = 800;
const HEIGHT = 300;

/** Two columns of equal tiles. */
const tiles = (count: number, name = "") =>
  Array.from({ length: count }, (_, index) => ({
    id: name + index,
    left: (index % 2) * 190,
    top: Math.floor(index / 2) * HEIGHT,
    width: 186,
    height: HEIGHT,
  }));

const frames: (() => void)[] = [];
/**
 * `splice(0)` empties the queue before drawing, so a frame requested while drawing waits for the
 * next call.
 */
const nextFrame = () => frames.splice(0).forEach((draw) => draw());
const rest = () => {
  while (frames.length > 0) nextFrame();
};

beforeEach(() => {
  frames.length = 0;
  vi.stubGlobal("requestAnimationFrame", (draw: () => void) => frames.push(draw));
  // Clearing the whole queue is enough, as a pool has at most one frame waiting.
  vi.stubGlobal("cancelAnimationFrame", () => void (frames.length = 0));
});

const drawn = (pool: TilePool) => new Set(pool.slots.map(({ tile }) => tile.id));
const missing = (pool: TilePool, top: number) =>
  tiles(1000).filter((tile) => {
    const isInSight = tile.top < top + SCREEN && tile.top + HEIGHT > top;
    return isInSight && !drawn(pool).has(tile.id);
  });

it("draws what is in sight at once, and what is near it one by one", () => {
  const pool = new TilePool();
  pool.arrange(tiles(1000), 0, SCREEN);
  // Rows begin at 0, 300 and 600 within 800 pixels, which makes 3 rows of 2. With one more screen
  // below, the rows up to 1500 count as well: 6 rows, or 12 tiles.
  expect(pool.slots).toHaveLength(6);
  nextFrame();
  expect(pool.slots).toHaveLength(7);
  rest();
  expect(pool.slots).toHaveLength(12);
});

it("shows every tile that comes into sight with the same few slots, however far the scroll goes", () => {
  const pool = new TilePool();
  pool.arrange(tiles(1000), 0, SCREEN);
  // Scrolls in steps of 90 pixels down to 89910, then jumps back to 300, where the slots hold none
  // of the tiles needed.
  for (const top of [...Array(1000).keys()].map((step) => step * 90).concat(300)) {
    pool.moveTo(top);
    expect(missing(pool, top)).toEqual([]);
    nextFrame();
  }
  expect(pool.slots.length).toBeLessThan(20);
});

it("keeps nothing of a list that was replaced by a shorter one", () => {
  const pool = new TilePool();
  pool.arrange(tiles(100), 0, SCREEN);
  rest();
  pool.arrange(tiles(3, "new"), 0, SCREEN);
  rest();
  expect(drawn(pool)).toEqual(new Set(["new0", "new1", "new2"]));
});
