import type { ReactNode } from "react";
import styles from "./DefaultGradientBackground.module.css";

/** A page whose background has a warm colour at the top and fades into the plain one. */
export function DefaultGradientBackground({ children }: { children: ReactNode }) {
  return <main className={styles.page}>{children}</main>;
}
