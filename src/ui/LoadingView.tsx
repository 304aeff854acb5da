import styles from "./LoadingView.module.css";
import { Spinner } from "./Spinner";

/** Fills its place with a quiet ring, which shows only when the wait is worth mentioning. */
export function LoadingView() {
  return (
    <div className={styles.place}>
      <span className={styles.late}>
        <Spinner size={32} />
      </span>
    </div>
  );
}
