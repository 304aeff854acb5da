/*
 * Draws a ring whose border is a tenth of its size, 2.4 pixels by default.
 */
import styles from "./Spinner.module.css";

export function Spinner({ size = 24, label = "加载中" }: { size?: number; label?: string }) {
  return (
    <span
      className={styles.ring}
      style={{ width: size, height: size, borderWidth: size / 10 }}
      role="progressbar"
      aria-label={label}
    />
  );
}
