/*
 * Shows how far a batch is, with a button to stop what hasn't begun. It draws whatever
 * `progressOf` gives at the moment, and disappears when that gives nothing.
 */
import { observer } from "mobx-react-lite";
import { Spinner } from "../../../ui/Spinner";
import type { Production } from "../jobs/Production";
import styles from "./BatchProgress.module.css";

export const BatchProgress = observer((props: { production: Production; batchId: string }) => {
  const { production, batchId } = props;
  const progress = production.progressOf(batchId);
  if (!progress) return null;
  // With 2 done and 1 failed of 5, the text says 2/5 and 1 failed, while the bar stands at 3.
  const { title, done, failed, size } = progress;
  return (
    <div className={styles.box} role="status">
      <Spinner size={16} />
      <span>{title}</span>
      <small>
        {done}/{size}
        {failed > 0 && `，失败${failed}`}
      </small>
      <button type="button" onClick={() => void production.stop(batchId)}>
        停止
      </button>
      <progress value={done + failed} max={size} />
    </div>
  );
});
