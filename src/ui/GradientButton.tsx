import type { ButtonHTMLAttributes } from "react";
import styles from "./GradientButton.module.css";
import { Spinner } from "./Spinner";

interface Props extends ButtonHTMLAttributes<HTMLButtonElement> {
  /** Shows a ring in place of the label, and takes no taps meanwhile. */
  busy?: boolean;
}

/** The main button of a page, in the brand's colours. Its place gives it a width, and another height. */
export function GradientButton({ busy = false, className = "", children, ...rest }: Props) {
  return (
    <button
      type="button"
      {...rest}
      className={`${styles.button} ${className}`}
      aria-busy={busy}
      disabled={busy || rest.disabled}
    >
      {busy ? <Spinner label="请稍候" /> : <span className={styles.label}>{children}</span>}
    </button>
  );
}
