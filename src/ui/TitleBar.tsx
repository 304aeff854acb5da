import type { ReactNode } from "react";
import { BackButton } from "./BackButton";
import styles from "./TitleBar.module.css";

interface Props {
  /** Left out by pages that have a larger title below. */
  title?: ReactNode;
  /** Hides the back button, for pages that are tabs. */
  withoutBack?: boolean;
  /** Replaces going back, for pages that have steps of their own. */
  onBack?: () => void;
  /** Buttons at the end of the bar. */
  children?: ReactNode;
}

/** The bar at the top of a page. It is transparent. */
export function TitleBar({ title, withoutBack = false, onBack, children }: Props) {
  return (
    <header className={styles.bar}>
      {!withoutBack && <BackButton onBack={onBack} />}
      {title && <h1>{title}</h1>}
      <div className={styles.actions}>{children}</div>
    </header>
  );
}
