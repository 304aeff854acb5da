/*
 * Checks which tiles a `TilePool` draws, when it draws them and in what order their pictures load.
 * Fake timers hold back the pool's delayed looks, so a test can tell what happens at once from
 * what waits for `rest`.
 */
import { beforeEach, expect, it, vi } from "vitest";
import { TilePool } from "./TilePool";

const SCREEN = 800;
const HEIGHT = 300;

const tiles = (count: number, name = "") =>
  Array.from({ length: count }, (_, index) => ({
    id: name + index,
    left: (index % 2) * 190,
    top: Math.floor(index / 2) * HEIGHT,
    width: 186,
    height: HEIGHT,
  }));

beforeEach(() => void vi.useFakeTimers());
/**
 * Long enough for several looks, 100 ms apart, until the pool has nothing left to do and sets no
 * new timer.
 */
const rest = () => vi.advanceTimersByTime(500);

const drawn = (pool: TilePool) => new Set(pool.slots.map(({ tile }) => tile.id));
const missing = (pool: TilePool, top: number) =>
  tiles(1000).filter((tile) => {
    const isInSight = tile.top < top + SCREEN && tile.top + HEIGHT > top;
    return isInSight && !drawn(pool).has(tile.id);
  });

// Three rows of two start above 800, which gives 6 tiles. With three more screens the limit is
// 3200, so rows 0 to 10 count, which gives 22.
it("draws what is in sight at once, and what is near it when there is time", () => {
  const pool = new TilePool();
  pool.arrange(tiles(1000), 0, SCREEN);
  expect(pool.slots).toHaveLength(6);
  rest();
  expect(pool.slots).toHaveLength(22);
});

it("shows every visible tile during a scroll, with few elements that rarely change", () => {
  const pool = new TilePool();
  pool.arrange(tiles(1000), 0, SCREEN);
  rest();
  let changes = 0;
  const before = () => pool.slots.map(({ tile }) => tile.id).join();
  for (let top = 0; top < 100_000; top += 90) {
    const shown = before();
    pool.moveTo(top);
    expect(missing(pool, top)).toEqual([]);
    changes += Number(shown !== before());
  }
  // Fewer than one step in ten may change the tiles: a batch of 8 is four rows, or 1200 pixels,
  // which takes about 13 steps.
  expect(changes).toBeLessThan(100_000 / 90 / 10);
  expect(pool.slots.length).toBeLessThan(60);
});

it("loads pictures in sight first", () => {
  const pool = new TilePool();
  const loading = () =>
    pool.slots
      .filter((slot) => slot.loadsPictures)
      .map(({ tile }) => tile.top / HEIGHT)
      .toSorted((one, other) => one - other);
  pool.arrange(tiles(1000), 0, SCREEN);
  expect(loading()).toEqual([0, 0, 1, 1, 2, 2]);
  rest();
  pool.moveTo(300 * HEIGHT);
  // The first move fills only the six tiles in sight. This one finds none of them missing and
  // draws the near ones, which takes over the 16 slots left from the top, whose pictures would
  // otherwise still count as loading.
  pool.moveTo(300 * HEIGHT + 1);
  vi.advanceTimersToNextTimer();
  expect(loading()).toEqual([300, 300, 301, 301, 302, 302]);
  rest();
  expect(loading()).toHaveLength(pool.slots.length);
});

it("keeps nothing of a list that was replaced by a shorter one", () => {
  const pool = new TilePool();
  pool.arrange(tiles(100), 0, SCREEN);
  rest();
  pool.arrange(tiles(3, "new"), 0, SCREEN);
  rest();
  expect(drawn(pool)).toEqual(new Set(["new0", "new1", "new2"]));
});
