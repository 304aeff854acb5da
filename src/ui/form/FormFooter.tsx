import type { ReactNode } from "react";
import styles from "./FormFooter.module.css";

/** The bar below a form's scroller, with the page's main button. */
export const FormFooter = ({ children }: { children: ReactNode }) => (
  <footer className={styles.footer}>{children}</footer>
);
