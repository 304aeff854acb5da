/** Farther away, in screens, a smooth scroll would take longer than anybody likes to wait. */
const FAR = 2;

/**
 * Brings something into sight and keeps it there while pictures above it still take their room.
 * Ends with the returned function, or as soon as the person scrolls.
 */
export function keepInSight(element: Element): () => void {
  const growth = new ResizeObserver(() => {
    const isFar = Math.abs(element.getBoundingClientRect().top) > FAR * innerHeight;
    element.scrollIntoView({ behavior: isFar ? "instant" : "smooth", block: "nearest" });
  });
  for (let around = element.parentElement; around; around = around.parentElement)
    growth.observe(around);
  const touches = new AbortController();
  function stop() {
    growth.disconnect();
    touches.abort();
  }
  for (const touch of ["pointerdown", "wheel", "keydown"])
    addEventListener(touch, stop, { signal: touches.signal, passive: true });
  return stop;
}
