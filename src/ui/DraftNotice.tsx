import styles from "./DraftNotice.module.css";

/** Stands above legal texts that the operator hasn't finalised yet. */
export const DraftNotice = () => (
  <p className={styles.notice}>草案：正式文本以运营方发布的为准。</p>
);
