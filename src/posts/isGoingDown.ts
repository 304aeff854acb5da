/** Scroll steps of up to this many pixels say too little about the direction. */
const JITTER = 2;

/** Whether a list is being scrolled down, if it `was` before it moved on to `scrollTop`. */
export function isGoingDown(was: boolean, former: number, scrollTop: number): boolean {
  if (scrollTop <= 0) return false;
  return Math.abs(scrollTop - former) > JITTER ? scrollTop > former : was;
}
