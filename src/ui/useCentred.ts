import { type RefObject, useLayoutEffect, useRef } from "react";

/** Scrolls a strip sideways, so that its child at `index` is in the middle, also after the phone was turned. */
export function useCentred(index: number): RefObject<HTMLElement | null> {
  const strip = useRef<HTMLElement>(null);
  useLayoutEffect(() => {
    const sizes = new ResizeObserver(() => centre(strip.current!, index));
    sizes.observe(strip.current!);
    return () => sizes.disconnect();
  }, [index]);
  return strip;
}

/** `scrollIntoView` isn't used, since it might scroll the page, too. */
function centre(strip: HTMLElement, index: number): void {
  const child = strip.children[index]?.getBoundingClientRect();
  const { left, width } = strip.getBoundingClientRect();
  if (child) strip.scrollLeft += child.left + child.width / 2 - left - width / 2;
}
