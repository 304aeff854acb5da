import type { ReactNode } from "react";
import styles from "./DefaultGradientBackground.module.css";

/** A page whose warm upper edge fades into the plain colour. The title bar lies on it. */
export function DefaultGradientBackground({ children }: { children: ReactNode }) {
  return <main className={styles.page}>{children}</main>;
}
