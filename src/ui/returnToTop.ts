const SCREENS = 2;

/** Scrolls smoothly to the top. From far down, jumps most of the way first. */
export function returnToTop(scroller: HTMLElement): void {
  scroller.scrollTop = Math.min(scroller.scrollTop, SCREENS * scroller.clientHeight);
  scroller.scrollTo({ top: 0, behavior: "smooth" });
}
