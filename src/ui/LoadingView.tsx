import styles from "./LoadingView.module.css";

/** Fills its place with a quiet ring, which shows only when the wait is worth mentioning. */
export function LoadingView() {
  return (
    <div className={styles.place}>
      <span className={styles.ring} role="progressbar" aria-label="加载中" />
    </div>
  );
}
