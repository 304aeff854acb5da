const SCREENS = 2;

/** Slides a list to its top. Of a long way only the last screens show. */
export function returnToTop(scroller: HTMLElement): void {
  scroller.scrollTop = Math.min(scroller.scrollTop, SCREENS * scroller.clientHeight);
  scroller.scrollTo({ top: 0, behavior: "smooth" });
}
