/*
 * Puts off building costly content until its place is within one height of the scrolling element's
 * visible part, above or below, and keeps it from then on.
 */
import { type ReactNode, useEffect, useRef, useState } from "react";

interface Props {
  /** An estimate in pixels. */
  height: number;
  build: () => ReactNode;
}

/** Must be a direct child of the scrolling element. */
export function WhenNear({ height, build }: Props) {
  const place = useRef<HTMLElement>(null);
  const [isNear, setNear] = useState(false);

  useEffect(() => {
    const watch = new IntersectionObserver(
      (entries) => {
        if (!entries.some(({ isIntersecting }) => isIntersecting)) return;
        setNear(true);
        // Being near is final: scrolling away again doesn't tear the content down.
        watch.disconnect();
      },
      { root: place.current!.parentElement, rootMargin: "100% 0px" },
    );
    watch.observe(place.current!);
    // Covers an unmount before the place ever came near.
    return () => watch.disconnect();
  }, []);

  return (
    <section
      ref={place}
      style={{ contentVisibility: "auto", containIntrinsicHeight: `auto ${height}px` }}
    >
      {isNear && build()}
    </section>
  );
}
