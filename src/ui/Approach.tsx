import { useEffect, useEffectEvent, useRef } from "react";
import styles from "./Approach.module.css";

interface Props {
  edge?: "top" | "bottom";
  /** How far before the end `onSeen` is called, as a CSS length. */
  reach: string;
  onSeen: () => void;
}

/**
 * An invisible mark over the end of a list. Calls `onSeen` whenever the mark comes into view, and also if it
 * is in view from the start.
 */
export function Approach({ edge = "bottom", reach, onSeen }: Props) {
  const mark = useRef<HTMLSpanElement>(null);
  const tell = useEffectEvent(onSeen);

  useEffect(() => {
    const watch = new IntersectionObserver((entries) => {
      // One call may report several changes if the browser was busy.
      if (entries.some(({ isIntersecting }) => isIntersecting)) tell();
    });
    watch.observe(mark.current!);
    return () => watch.disconnect();
  }, []);

  return <span ref={mark} className={styles.approach} style={{ height: reach, [edge]: 0 }} />;
}
