const ROUNDS = 2;
const STEP_MS = 100;
const SLOW_STEPS = 4;
const SLOW_STEP_MS = 300;
const REST_MS = 400;

export interface LightRun {
  readonly durationMs: number;
  /** `at` is in milliseconds. */
  readonly steps: readonly { readonly cell: number; readonly at: number }[];
  /** The cell on which the light stays. Undefined if the prize isn't on the board. */
  readonly landing: number | undefined;
}

export function runningLight(cells: number, landing: number | undefined): LightRun {
  const count = ROUNDS * cells + (landing === undefined ? 0 : landing + 1);
  let at = 0;
  const steps = Array.from({ length: count }, (_, index) => {
    const step = { cell: index % cells, at };
    at += index < count - SLOW_STEPS ? STEP_MS : SLOW_STEP_MS;
    return step;
  });
  return { steps, landing, durationMs: at + REST_MS };
}

/** Lights up the prize without a run, for people who prefer reduced motion. */
export function restingLight(landing: number | undefined): LightRun {
  const steps = landing === undefined ? [] : [{ cell: landing, at: 0 }];
  return { steps, landing, durationMs: 2 * REST_MS };
}

const FADE_MS = 260;

export function glowOf({ steps, landing, durationMs }: LightRun, cell: number): Keyframe[] {
  const offset = (at: number) => Math.min(at / durationMs, 1);
  const visits = steps.filter((step) => step.cell === cell);
  const glow = visits.flatMap(({ at }, index) => [
    { offset: offset(at), opacity: 0 },
    { offset: offset(at), opacity: 1 },
    // On a small board, the light may return before the cell has faded.
    { offset: offset(Math.min(at + FADE_MS, visits[index + 1]?.at ?? Infinity)), opacity: 0 },
  ]);
  // The prize keeps glowing.
  if (cell === landing) glow.splice(-1, 1, { offset: 1, opacity: 1 });
  return [{ offset: 0, opacity: 0 }, ...glow, { offset: 1, opacity: cell === landing ? 1 : 0 }];
}
