import { useEffect, useEffectEvent, useRef } from "react";
import styles from "./Approach.module.css";

interface Props {
  /** How far it reaches up, as CSS writes lengths. */
  reach: string;
  onSeen: () => void;
}

/** Reaches up over the last rows from the lower edge of its place, and is seen before the end is. */
export function Approach({ reach, onSeen }: Props) {
  const mark = useRef<HTMLSpanElement>(null);
  const tell = useEffectEvent(onSeen);

  useEffect(() => {
    const watch = new IntersectionObserver((entries) => {
      // A busy browser tells of several moments at once.
      if (entries.some(({ isIntersecting }) => isIntersecting)) tell();
    });
    watch.observe(mark.current!);
    return () => watch.disconnect();
  }, []);

  return <span ref={mark} className={styles.approach} style={{ height: reach }} />;
}
