import styles from "./CreateButton.module.css";
import { Icon } from "./Icon";

/** A floating button for creating something. It must be a direct child of the page. */
export const CreateButton = ({ label, onClick }: { label: string; onClick: () => void }) => (
  <button type="button" aria-label={label} className={styles.create} onClick={onClick}>
    <Icon name="add" />
    <span>{label}</span>
  </button>
);
