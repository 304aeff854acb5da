/*
 * Shows a number that counts to each new value. The text is written straight to the element, so
 * the frames of a run cause no rendering by React.
 */
import { useLayoutEffect, useRef } from "react";
import { isMotionUnwanted } from "../platform/isMotionUnwanted";
import styles from "./CountingFigure.module.css";

const RUN_MS = 700;

interface Props {
  /** Shown as a dash if undefined. */
  value: number | undefined;
  /** The number to start counting from. By default `value`, or 0 if that isn't known yet. */
  from?: number;
}

export function CountingFigure({ value, from: start = value }: Props) {
  const figure = useRef<HTMLSpanElement>(null);
  // The amount now on screen. If `value` changes during a run, the next run starts from here;
  // `from` matters only at first.
  const shown = useRef(start);

  useLayoutEffect(() => {
    const write = (amount: number | undefined) => {
      shown.current = amount;
      figure.current!.textContent = amount === undefined ? "—" : String(amount);
    };
    const from = shown.current ?? 0;
    if (value === undefined || value === from || isMotionUnwanted()) return write(value);

    const startedAt = performance.now();
    const step = (now: number) => {
      // Clamped, since a frame's time may lie before `startedAt`.
      const part = Math.min(Math.max((now - startedAt) / RUN_MS, 0), 1);
      // Slows down towards the end: from 0 to 80, half the time already gives 80 - 80 * 0.125 =
      // 70.
      write(Math.round(value - (value - from) * (1 - part) ** 3));
      if (part < 1) frame = requestAnimationFrame(step);
    };
    let frame = requestAnimationFrame(step);
    return () => cancelAnimationFrame(frame);
  }, [value]);

  // Stays empty here, as the layout effect fills it before the browser paints.
  return <span ref={figure} className={styles.figure} />;
}
