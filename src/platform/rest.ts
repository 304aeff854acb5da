/**
 * Waits until the person has left the page alone for the given time. With 300 ms, a scroll after
 * 200 ms moves the end to 500 ms.
 */
const DEEDS = ["pointerdown", "pointerup", "scroll", "keydown"];

export function rest(milliseconds: number): Promise<void> {
  return new Promise((resolve) => {
    const watching = new AbortController();
    const end = () => {
      watching.abort();
      resolve();
    };
    let timer = setTimeout(end, milliseconds);
    const beginAgain = () => {
      clearTimeout(timer);
      timer = setTimeout(end, milliseconds);
    };
    // Scrolling inside an element doesn't bubble up to the window, so only a capturing listener
    // notices it.
    const options = { capture: true, passive: true, signal: watching.signal };
    for (const deed of DEEDS) addEventListener(deed, beginAgain, options);
  });
}
