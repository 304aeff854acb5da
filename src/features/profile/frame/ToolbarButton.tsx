/*
 * Draws a toolbar button that shows just an icon, so `label` gives it a name for screen readers.
 */
import { Icon, type IconName } from "../../../ui/Icon";
import styles from "./ProfileToolbar.module.css";

interface Props {
  icon: IconName;
  label: string;
  onTap: () => void;
}

export const ToolbarButton = ({ icon, label, onTap }: Props) => (
  <button type="button" className={styles.action} aria-label={label} onClick={onTap}>
    <Icon name={icon} />
  </button>
);
