import { type RefObject, startTransition, useCallback, useEffect, useState } from "react";

/** The part to draw moves on in steps, so that most frames of a scroll have nothing to do. */
const STEP = 160;
/** Drawn ahead in both directions, in screens: a fling is faster than the drawing. */
const AHEAD = 1;

/** Which part of a long field within a scroller to draw, in pixels of the field. */
export function useGridWindow(scroller: RefObject<HTMLElement | null>, firstTop: number) {
  const [screen, setScreen] = useState(() => ({
    width: window.innerWidth,
    height: window.innerHeight,
  }));
  const [step, setStep] = useState(Math.floor(firstTop / STEP));

  useEffect(() => {
    const element = scroller.current!;
    const observer = new ResizeObserver(() => {
      const { clientWidth: width, clientHeight: height } = element;
      // A page out of sight has no size.
      if (width > 0) setScreen((now) => (isSame(now, width, height) ? now : { width, height }));
    });
    observer.observe(element);
    return () => observer.disconnect();
  }, [scroller]);

  /** Takes how far the field is scrolled out at the top. */
  const moveTo = useCallback((top: number) => {
    startTransition(() => setStep(Math.floor(top / STEP)));
  }, []);

  const ahead = AHEAD * screen.height;
  return {
    width: screen.width,
    from: step * STEP - ahead,
    to: (step + 1) * STEP + screen.height + ahead,
    /** Up to here the posts should be there. */
    loadTo: (step + 1) * STEP + screen.height + 2 * ahead,
    moveTo,
  };
}

const isSame = (now: { width: number; height: number }, width: number, height: number) =>
  now.width === width && now.height === height;
