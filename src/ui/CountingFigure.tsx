import { useLayoutEffect, useRef } from "react";
import styles from "./CountingFigure.module.css";

const RUN_MS = 700;

/** An amount that runs to each new value. Unknown is a dash. */
export function CountingFigure({ value }: { value: number | undefined }) {
  const figure = useRef<HTMLSpanElement>(null);
  const shown = useRef(value);

  useLayoutEffect(() => {
    const write = (amount: number | undefined) => {
      shown.current = amount;
      figure.current!.textContent = amount === undefined ? "—" : String(amount);
    };
    const from = shown.current ?? 0;
    const isStill = matchMedia("(prefers-reduced-motion: reduce)").matches;
    if (value === undefined || value === from || isStill) return write(value);

    const start = performance.now();
    const step = (now: number) => {
      const part = Math.min(Math.max((now - start) / RUN_MS, 0), 1);
      write(Math.round(value - (value - from) * (1 - part) ** 3));
      if (part < 1) frame = requestAnimationFrame(step);
    };
    let frame = requestAnimationFrame(step);
    return () => cancelAnimationFrame(frame);
  }, [value]);

  return <span ref={figure} className={styles.figure} />;
}
