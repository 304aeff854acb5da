/*
 * Groups a part of a form under a heading, with room for an `aside` in the same header.
 */
import type { ReactNode } from "react";
import styles from "./FormSection.module.css";

interface Props {
  title: string;
  aside?: ReactNode;
  children: ReactNode;
}

export const FormSection = ({ title, aside, children }: Props) => (
  <section className={styles.section}>
    <header>
      <h2>{title}</h2>
      {aside}
    </header>
    {children}
  </section>
);
