import styles from "./CircleSelectionBadge.module.css";
import { Icon } from "./Icon";

/** Marks a picture as chosen, in its corner. The tile under it is what says so to a screen reader. */
export function CircleSelectionBadge({ selected }: { selected: boolean }) {
  return (
    <span className={styles.badge} data-selected={selected}>
      <Icon name="check" size={14} />
    </span>
  );
}
