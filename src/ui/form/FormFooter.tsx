import type { ReactNode } from "react";
import styles from "./FormFooter.module.css";

/** Stays below what scrolls, with the main button of the page and at most a few beside it. */
export const FormFooter = ({ children }: { children: ReactNode }) => (
  <footer className={styles.footer}>{children}</footer>
);
