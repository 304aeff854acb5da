import { type RefObject, useEffect, useState } from "react";

export interface Screen {
  readonly width: number;
  readonly height: number;
}

/** Gives the size of the element that scrolls a list, or that of the window until the element is measured. */
export function useScreen(scroller: RefObject<HTMLElement | null>): Screen {
  const [screen, setScreen] = useState<Screen>(() => ({
    width: window.innerWidth,
    height: window.innerHeight,
  }));

  useEffect(() => {
    const element = scroller.current!;
    const observer = new ResizeObserver(() => {
      const { clientWidth: width, clientHeight: height } = element;
      if (width === 0) return;
      setScreen((now) => (now.width === width && now.height === height ? now : { width, height }));
    });
    observer.observe(element);
    return () => observer.disconnect();
  }, [scroller]);

  return screen;
}
