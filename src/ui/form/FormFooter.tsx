/*
 * Wraps what it is given in a styled footer element.
 */
import type { ReactNode } from "react";
import styles from "./FormFooter.module.css";

export const FormFooter = ({ children }: { children: ReactNode }) => (
  <footer className={styles.footer}>{children}</footer>
);
