import { type RefObject, startTransition, useEffect, useState } from "react";

/** A row is drawn once it is this close to the visible part of the list. */
const MARGIN = "1200px 0px";

const listeners = new WeakMap<Element, (height: number | undefined) => void>();
const observers = new WeakMap<Element, IntersectionObserver>();

/** `undefined` means that the row is to be drawn. */
export function useEmptyHeight(
  row: RefObject<HTMLElement | null>,
  initial: number | undefined,
): number | undefined {
  const [height, setHeight] = useState(initial);
  useEffect(() => {
    const element = row.current!;
    listeners.set(element, (value) => startTransition(() => setHeight(value)));
    const observer = observerOf(element.closest("[role=feed]")!);
    observer.observe(element);
    return () => observer.unobserve(element);
  }, [row]);
  return height;
}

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
    // Rows have no height while `CircleFeed` hides their list.
    if (height > 0) listeners.get(target)?.(isIntersecting ? undefined : height);
  }
}
