/*
 * A button with an add icon, whose label is both its visible text and its accessible name.
 */
import styles from "./CreateButton.module.css";
import { Icon } from "./Icon";

export const CreateButton = ({ label, onClick }: { label: string; onClick: () => void }) => (
  <button type="button" aria-label={label} className={styles.create} onClick={onClick}>
    <Icon name="add" />
    <span>{label}</span>
  </button>
);
