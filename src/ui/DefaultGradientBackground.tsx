/*
 * Wraps a page's content in the main landmark with a shared style.
 */
import type { ReactNode } from "react";
import styles from "./DefaultGradientBackground.module.css";

export function DefaultGradientBackground({ children }: { children: ReactNode }) {
  return <main className={styles.page}>{children}</main>;
}
