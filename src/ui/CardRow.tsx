import type { ReactNode } from "react";
import styles from "./CardRow.module.css";
import { Icon } from "./Icon";

interface Props {
  icon?: ReactNode;
  label: ReactNode;
  /** Called when the user taps the row. Without it, the row is plain text. */
  onTap?: () => void;
  /** The current value, at the end of the row. */
  children?: ReactNode;
}

/** A row with a label and a value, in a card of several rows. */
export function CardRow({ icon, label, onTap, children }: Props) {
  const content = (
    <>
      {icon}
      <span className={styles.label}>{label}</span>
      {children && <span className={styles.value}>{children}</span>}
    </>
  );
  if (!onTap) return <div className={styles.row}>{content}</div>;
  return (
    <button type="button" className={styles.row} onClick={onTap}>
      {content}
      <Icon name="chevronRight" size={18} />
    </button>
  );
}
