/*
 * Draws the same check mark in both states and leaves the difference to the stylesheet, through
 * `data-selected`.
 */
import styles from "./CircleSelectionBadge.module.css";
import { Icon } from "./Icon";

export function CircleSelectionBadge({ selected }: { selected: boolean }) {
  return (
    <span className={styles.badge} data-selected={selected}>
      <Icon name="check" size={14} />
    </span>
  );
}
