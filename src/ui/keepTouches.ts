/**
 * For what follows a finger by itself. A browser may take a quick finger for a fling of its own, even where
 * `touch-action` leaves it to the page, and the next tap for what ends the fling. Returns what ends it.
 */
export function keepTouches(element: HTMLElement, isHeld = () => true): () => void {
  const keep = (event: TouchEvent) => {
    // Two fingers zoom.
    if (event.cancelable && event.touches.length === 1 && isHeld()) event.preventDefault();
  };
  element.addEventListener("touchmove", keep, { passive: false });
  return () => element.removeEventListener("touchmove", keep);
}
