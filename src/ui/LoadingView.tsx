import styles from "./LoadingView.module.css";
import { Spinner } from "./Spinner";

/** The spinner shows only after a moment, so that short waits don't flicker. */
export function LoadingView() {
  return (
    <div className={styles.place}>
      <span className={styles.late}>
        <Spinner size={32} />
      </span>
    </div>
  );
}
