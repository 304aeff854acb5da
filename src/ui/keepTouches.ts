/**
 * Keeps the browser from scrolling while the app follows a finger, until the returned function is called.
 * `touch-action` alone doesn't do that while the page is zoomed.
 */
export function keepTouches(element: HTMLElement, isHeld = () => true): () => void {
  const keep = (event: TouchEvent) => {
    // Two fingers zoom the page.
    if (event.cancelable && event.touches.length === 1 && isHeld()) event.preventDefault();
  };
  element.addEventListener("touchmove", keep, { passive: false });
  return () => element.removeEventListener("touchmove", keep);
}
