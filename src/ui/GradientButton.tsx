/*
 * Renders a button with its children or, while `busy`, a spinner beside `busyLabel` or alone if
 * there is none.
 */
import type { ButtonHTMLAttributes } from "react";
import styles from "./GradientButton.module.css";
import { Spinner } from "./Spinner";

interface Props extends ButtonHTMLAttributes<HTMLButtonElement> {
  busy?: boolean;
  busyLabel?: string;
}

export function GradientButton({
  busy = false,
  busyLabel,
  className = "",
  children,
  ...rest
}: Props) {
  // `rest` follows `type`, so a caller can choose `submit`. It precedes `disabled`, so a busy
  // button stays disabled whatever the caller passes.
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
