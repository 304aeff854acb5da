import type { ButtonHTMLAttributes } from "react";
import styles from "./GradientButton.module.css";
import { Spinner } from "./Spinner";

interface Props extends ButtonHTMLAttributes<HTMLButtonElement> {
  /** Shows a spinner instead of the label, and ignores taps. */
  busy?: boolean;
  /** Text beside the spinner, to say what the app is doing. */
  busyLabel?: string;
}

/** The main button of a page. Its place sets the width, and may change the height. */
export function GradientButton({
  busy = false,
  busyLabel,
  className = "",
  children,
  ...rest
}: Props) {
  return (
    <button
      type="button"
      {...rest}
      className={`${styles.button} ${className}`}
      aria-busy={busy}
      disabled={busy || rest.disabled}
    >
      {busy && !busyLabel ? (
        <Spinner label="请稍候" />
      ) : (
        <span className={styles.label}>
          {busy && <Spinner size={18} label="请稍候" />}
          {busy ? busyLabel : children}
        </span>
      )}
    </button>
  );
}
