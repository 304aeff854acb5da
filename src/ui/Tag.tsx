import type { CSSProperties } from "react";
import styles from "./Tag.module.css";

/** A short word about something, such as its state. The colour also tints the ground. */
export function Tag({
  color = "var(--accent-text)",
  children,
}: {
  color?: string;
  children: string;
}) {
  return (
    <span className={styles.tag} style={{ "--colour": color } as CSSProperties}>
      {children}
    </span>
  );
}
