const SCREENS = 2;

/** Scrolls smoothly to the top. From more than `SCREENS` screens down, first jumps up to there. */
export function returnToTop(scroller: HTMLElement): void {
  scroller.scrollTop = Math.min(scroller.scrollTop, SCREENS * scroller.clientHeight);
  scroller.scrollTo({ top: 0, behavior: "smooth" });
}
