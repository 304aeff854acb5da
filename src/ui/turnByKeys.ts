export type Axis = "x" | "y";

const STEPS: Readonly<Record<Axis, Readonly<Record<string, number>>>> = {
  x: { ArrowRight: 1, ArrowLeft: -1 },
  y: { ArrowDown: 1, PageDown: 1, ArrowUp: -1, PageUp: -1 },
};
/** Wheel events that follow each other faster than this belong to one push, which turns only one page. */
const REST_MS = 120;

/** The mouse wheel turns pages too if they are one above the other. */
export function turnByKeys(
  element: HTMLElement,
  axis: Axis,
  turn: (step: number) => void,
): () => void {
  const listening = new AbortController();
  const { signal } = listening;
  let lastWheel = -Infinity;

  function press(event: KeyboardEvent) {
    const step = STEPS[axis][event.key];
    const isElsewhere = element.closest("[inert]") || (event.target as Element).closest("input");
    // With these keys, an arrow leads back in the browser's history.
    const isForBrowser = event.altKey || event.metaKey;
    if (step === undefined || isElsewhere || isForBrowser) return;
    event.preventDefault();
    turn(step);
  }

  function roll({ timeStamp, deltaY }: WheelEvent) {
    const isNew = timeStamp - lastWheel > REST_MS;
    lastWheel = timeStamp;
    if (isNew && deltaY !== 0) turn(Math.sign(deltaY));
  }

  addEventListener("keydown", press, { signal });
  if (axis === "y") element.addEventListener("wheel", roll, { signal, passive: true });
  return () => listening.abort();
}
