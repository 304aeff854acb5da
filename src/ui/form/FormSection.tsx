import type { ReactNode } from "react";
import styles from "./FormSection.module.css";

interface Props {
  title: string;
  /** At the far end of the heading: a count, or a button. */
  aside?: ReactNode;
  children: ReactNode;
}

/** What belongs together in a form, under its name. */
export const FormSection = ({ title, aside, children }: Props) => (
  <section className={styles.section}>
    <header>
      <h2>{title}</h2>
      {aside}
    </header>
    {children}
  </section>
);
