import type { ReactNode } from "react";
import { usePage } from "../kernel/PageContext";
import { pages } from "../kernel/PageStack";
import styles from "./Overlay.module.css";

interface Props {
  /** Whether a tap outside or the escape key closes it. */
  dismissible: boolean;
  children: ReactNode;
}

/** Dims what lies below a dialog or sheet. */
export function Overlay({ dismissible, children }: Props) {
  const page = usePage();
  const dismiss = () => dismissible && pages.remove(page);

  return (
    <div
      className={styles.scrim}
      onClick={(event) => event.target === event.currentTarget && dismiss()}
      onKeyDown={(event) => event.key === "Escape" && dismiss()}
      role="presentation"
    >
      {children}
    </div>
  );
}
