/**
 * Keeps the browser from scrolling while the app itself follows a finger. A browser may start a fling even
 * against `touch-action`, and then take the next tap as stopping it. Returns a function that ends this.
 */
export function keepTouches(element: HTMLElement, isHeld = () => true): () => void {
  const keep = (event: TouchEvent) => {
    // Two fingers zoom the page.
    if (event.cancelable && event.touches.length === 1 && isHeld()) event.preventDefault();
  };
  element.addEventListener("touchmove", keep, { passive: false });
  return () => element.removeEventListener("touchmove", keep);
}
