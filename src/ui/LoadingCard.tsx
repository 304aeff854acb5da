/*
 * Shows a spinner and a message in a `status` region, which screen readers announce politely.
 */
import styles from "./LoadingCard.module.css";
import { Spinner } from "./Spinner";

export function LoadingCard({ message }: { message: string }) {
  return (
    <div className={styles.card} role="status">
      <Spinner size={36} label={message} />
      {message}
    </div>
  );
}
