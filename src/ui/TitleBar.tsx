import type { ReactNode } from "react";
import { BackButton } from "./BackButton";
import styles from "./TitleBar.module.css";

interface Props {
  /** Some pages say it larger, below. */
  title?: ReactNode;
  /** Tabs have nowhere to go back to. */
  withoutBack?: boolean;
  /** For pages that have steps of their own. */
  onBack?: () => void;
  /** Buttons at the far end. */
  children?: ReactNode;
}

/** The top of a page. It lets the page's own background through. */
export function TitleBar({ title, withoutBack = false, onBack, children }: Props) {
  return (
    <header className={styles.bar}>
      {!withoutBack && <BackButton onBack={onBack} />}
      {title && <h1>{title}</h1>}
      <div className={styles.actions}>{children}</div>
    </header>
  );
}
