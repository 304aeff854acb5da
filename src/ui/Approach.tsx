import { useEffect, useEffectEvent, useRef } from "react";
import styles from "./Approach.module.css";

interface Props {
  /** The edge of its place at which the rows end. */
  edge?: "top" | "bottom";
  /** How far it reaches over the rows, as CSS writes lengths. */
  reach: string;
  onSeen: () => void;
}

/** Reaches over the last rows from an edge of its place, and is seen before the end is. */
export function Approach({ edge = "bottom", reach, onSeen }: Props) {
  const mark = useRef<HTMLSpanElement>(null);
  const tell = useEffectEvent(onSeen);

  useEffect(() => {
    const watch = new IntersectionObserver((entries) => {
      // A busy browser reports several changes in one call.
      if (entries.some(({ isIntersecting }) => isIntersecting)) tell();
    });
    watch.observe(mark.current!);
    return () => watch.disconnect();
  }, []);

  return <span ref={mark} className={styles.approach} style={{ height: reach, [edge]: 0 }} />;
}
