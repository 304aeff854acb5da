const STEPS: Readonly<Record<string, number>> = {
  ArrowDown: 1,
  PageDown: 1,
  ArrowUp: -1,
  PageUp: -1,
};
/** Wheel events that follow each other faster than this belong to one push, which turns only one page. */
const REST_MS = 120;

/** Also turns pages by the mouse wheel. */
export function turnByKeys(element: HTMLElement, turn: (step: number) => void): () => void {
  const listening = new AbortController();
  const { signal } = listening;
  let lastWheel = -Infinity;

  function press(event: KeyboardEvent) {
    const step = STEPS[event.key];
    const isElsewhere = element.closest("[inert]") || (event.target as Element).closest("input");
    if (step === undefined || isElsewhere) return;
    event.preventDefault();
    turn(step);
  }

  function roll({ timeStamp, deltaY }: WheelEvent) {
    const isNew = timeStamp - lastWheel > REST_MS;
    lastWheel = timeStamp;
    if (isNew && deltaY !== 0) turn(Math.sign(deltaY));
  }

  addEventListener("keydown", press, { signal });
  element.addEventListener("wheel", roll, { signal, passive: true });
  return () => listening.abort();
}
