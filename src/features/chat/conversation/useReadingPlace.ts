import { type RefObject, useLayoutEffect, useRef } from "react";

const isHeldByBrowser = CSS.supports("overflow-anchor", "auto");

/**
 * In a list that counts from its newest end, keeps what is being read in its place when a newer message
 * comes. Most browsers do that by themselves.
 */
export function useReadingPlace(
  scroller: RefObject<HTMLElement | null>,
  newestKey: string | undefined,
): void {
  const formerKey = useRef(newestKey);

  useLayoutEffect(() => {
    const rowOf = (key = "") => scroller.current?.querySelector(`[data-key="${CSS.escape(key)}"]`);
    const [former, newest] = [rowOf(formerKey.current), rowOf(newestKey)];
    formerKey.current = newestKey;
    if (isHeldByBrowser || !former || !newest || scroller.current!.scrollTop >= 0) return;
    const growth = newest.getBoundingClientRect().bottom - former.getBoundingClientRect().bottom;
    scroller.current!.scrollBy(0, -growth);
  }, [scroller, newestKey]);
}
