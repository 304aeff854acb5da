import styles from "./CircleSelectionBadge.module.css";
import { Icon } from "./Icon";

/**
 * A check mark in the corner of a selected picture. Screen readers hear of the selection from the tile
 * itself.
 */
export function CircleSelectionBadge({ selected }: { selected: boolean }) {
  return (
    <span className={styles.badge} data-selected={selected}>
      <Icon name="check" size={14} />
    </span>
  );
}
