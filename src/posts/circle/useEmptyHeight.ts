import { type RefObject, startTransition, useEffect, useState } from "react";

/** A row is drawn from when it is so near to what is in sight. */
const MARGIN = "1200px 0px";

const listeners = new WeakMap<Element, (height: number | undefined) => void>();
const observers = new WeakMap<Element, IntersectionObserver>();

/**
 * For a row of a long scrolling list: how high it stands empty while it is far from what is in sight, or
 * nothing while it is to be drawn.
 */
export function useEmptyHeight(
  row: RefObject<HTMLElement | null>,
  initial: number | undefined,
): number | undefined {
  const [height, setHeight] = useState(initial);
  useEffect(() => {
    const element = row.current!;
    // Drawn piece by piece, so that a fast scroll needn't wait for it.
    listeners.set(element, (value) => startTransition(() => setHeight(value)));
    const observer = observerOf(element.closest("[role=feed]")!);
    observer.observe(element);
    return () => observer.unobserve(element);
  }, [row]);
  return height;
}

/** One serves all rows of a list. */
function observerOf(list: Element): IntersectionObserver {
  const present = observers.get(list);
  if (present) return present;
  const observer = new IntersectionObserver(tell, { root: list, rootMargin: MARGIN });
  observers.set(list, observer);
  return observer;
}

function tell(entries: readonly IntersectionObserverEntry[]): void {
  for (const { target, isIntersecting, boundingClientRect } of entries) {
    const { height } = boundingClientRect;
    // A list that is out of sight as a whole has no sizes, and stays as it is.
    if (height > 0) listeners.get(target)?.(isIntersecting ? undefined : height);
  }
}
