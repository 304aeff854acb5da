import type { ReactNode } from "react";
import { pages } from "../kernel/PageStack";
import { Icon } from "./Icon";
import styles from "./TitleBar.module.css";

interface Props {
  title: ReactNode;
  /** Tabs have nowhere to go back to. */
  withoutBack?: boolean;
  /** For pages that have steps of their own. */
  onBack?: () => void;
  /** Buttons at the far end. */
  children?: ReactNode;
}

/** The top of a page. It lets the page's own background through. */
export function TitleBar({ title, withoutBack = false, onBack = goBack, children }: Props) {
  return (
    <header className={styles.bar}>
      {!withoutBack && (
        <button type="button" aria-label="返回" onClick={onBack}>
          <Icon name="back" />
        </button>
      )}
      <h1>{title}</h1>
      <div className={styles.actions}>{children}</div>
    </header>
  );
}

function goBack() {
  void pages.back();
}
