import { useLeaveGuard } from "../kernel/PageContext";
import { pages } from "../kernel/PageStack";
import { CustomSnackBar } from "./CustomSnackBar";
import { LoadingCard } from "./LoadingCard";
import { Overlay } from "./Overlay";
import styles from "./showLoading.module.css";

/** Covers the app during work that the user must not interrupt. The returned function removes the cover. */
export function showLoading(message: string): () => void {
  CustomSnackBar.dismissToasts();
  void pages.openOverlay(<LoadingOverlay message={message} />);
  const overlay = pages.top;
  return () => overlay && pages.remove(overlay);
}

function LoadingOverlay({ message }: { message: string }) {
  useLeaveGuard(() => false);
  return (
    <Overlay dismissible={false}>
      <div className={styles.late}>
        <LoadingCard message={message} />
      </div>
    </Overlay>
  );
}
