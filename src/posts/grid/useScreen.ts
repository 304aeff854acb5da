import { type RefObject, useEffect, useState } from "react";

export interface Screen {
  readonly width: number;
  readonly height: number;
}

/** The size of what shows a list; that of the window until it is known. */
export function useScreen(scroller: RefObject<HTMLElement | null>): Screen {
  const [screen, setScreen] = useState<Screen>(() => ({
    width: window.innerWidth,
    height: window.innerHeight,
  }));

  useEffect(() => {
    const element = scroller.current!;
    const observer = new ResizeObserver(() => {
      const { clientWidth: width, clientHeight: height } = element;
      // A page out of sight has no size.
      if (width === 0) return;
      setScreen((now) => (now.width === width && now.height === height ? now : { width, height }));
    });
    observer.observe(element);
    return () => observer.disconnect();
  }, [scroller]);

  return screen;
}
