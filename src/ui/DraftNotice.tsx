import styles from "./DraftNotice.module.css";

/** Stands above texts that the operator has yet to put into their final words. */
export const DraftNotice = () => (
  <p className={styles.notice}>草案：正式文本以运营方发布的为准。</p>
);
