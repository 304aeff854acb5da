import { expect, it } from "vitest";
import { glowOf, runningLight } from "./runningLight";

it.each([
  { cells: 9, landing: 4, steps: 23, durationMs: 3500 },
  { cells: 1, landing: 0, steps: 3, durationMs: 1300 },
  // If the prize isn't on the board, the light goes out after its rounds.
  { cells: 9, landing: undefined, steps: 18, durationMs: 3000 },
])("runs over $cells cells to $landing", ({ cells, landing, steps, durationMs }) => {
  const run = runningLight(cells, landing);
  expect(run.steps).toHaveLength(steps);
  expect(run.durationMs).toBe(durationMs);
  if (landing !== undefined) expect(run.steps.at(-1)?.cell).toBe(landing);

  for (let cell = 0; cell < cells; cell++) {
    const glow = glowOf(run, cell);
    expect(glow.at(-1)?.opacity).toBe(cell === landing ? 1 : 0);
    // Browsers only accept keyframes in ascending order.
    const offsets = glow.map(({ offset }) => offset!);
    expect(offsets).toEqual(offsets.toSorted((a, b) => a - b));
  }
});
