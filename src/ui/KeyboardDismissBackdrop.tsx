import styles from "./KeyboardDismissBackdrop.module.css";

/** Dims what lies behind an open input; a tap on it puts the input away. */
export function KeyboardDismissBackdrop({
  visible,
  onDismiss,
}: {
  visible: boolean;
  onDismiss: () => void;
}) {
  return (
    visible && (
      <button type="button" className={styles.backdrop} aria-label="收起键盘" onClick={onDismiss} />
    )
  );
}
