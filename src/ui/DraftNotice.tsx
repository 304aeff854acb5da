/*
 * A fixed notice that the text is a draft and the operator's published version prevails.
 */
import styles from "./DraftNotice.module.css";

export const DraftNotice = () => (
  <p className={styles.notice}>草案：正式文本以运营方发布的为准。</p>
);
