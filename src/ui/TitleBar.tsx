/*
 * The bar at the top of a page: back button, title and, from `children`, actions. The container
 * for actions is there even when it is empty.
 */
import type { ReactNode } from "react";
import { BackButton } from "./BackButton";
import styles from "./TitleBar.module.css";

interface Props {
  title?: ReactNode;
  withoutBack?: boolean;
  onBack?: () => void;
  children?: ReactNode;
}

export function TitleBar({ title, withoutBack = false, onBack, children }: Props) {
  return (
    <header className={styles.bar}>
      {!withoutBack && <BackButton onBack={onBack} />}
      {title && <h1>{title}</h1>}
      <div className={styles.actions}>{children}</div>
    </header>
  );
}
