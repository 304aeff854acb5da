import { Icon } from "../../ui/Icon";
import styles from "./CoverPlaceholder.module.css";

/** In place of a cover that a script doesn't have. */
export const CoverPlaceholder = () => (
  <span className={styles.cover}>
    <Icon name="article" size={48} />
  </span>
);
