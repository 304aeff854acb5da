/** Over more screens than this, a smooth scroll would take too long. */
const FAR = 2;

/**
 * Scrolls an element into view, and again when the content around it changes its size, as when pictures load.
 * Ends when the returned function is called, or when the user taps, scrolls or presses a key.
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
