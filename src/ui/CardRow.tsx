/*
 * Lays out an icon, a label and an optional value in a row, which is a button with a chevron if it
 * can be tapped.
 */
import type { ReactNode } from "react";
import styles from "./CardRow.module.css";
import { Icon } from "./Icon";

interface Props {
  icon?: ReactNode;
  label: ReactNode;
  onTap?: () => void;
  children?: ReactNode;
}

export function CardRow({ icon, label, onTap, children }: Props) {
  const content = (
    <>
      {icon}
      <span className={styles.label}>{label}</span>
      {children && <span className={styles.value}>{children}</span>}
    </>
  );
  // A plain element keeps rows without an action out of the tab order.
  if (!onTap) return <div className={styles.row}>{content}</div>;
  return (
    <button type="button" className={styles.row} onClick={onTap}>
      {content}
      <Icon name="chevronRight" size={18} />
    </button>
  );
}
