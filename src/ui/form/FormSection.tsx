import type { ReactNode } from "react";
import styles from "./FormSection.module.css";

interface Props {
  title: string;
  /** A count or a button at the end of the heading. */
  aside?: ReactNode;
  children: ReactNode;
}

/** A group of fields under a heading. */
export const FormSection = ({ title, aside, children }: Props) => (
  <section className={styles.section}>
    <header>
      <h2>{title}</h2>
      {aside}
    </header>
    {children}
  </section>
);
