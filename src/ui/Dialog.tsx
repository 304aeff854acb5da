import type { ReactNode } from "react";
import styles from "./Dialog.module.css";
import { Overlay } from "./Overlay";

interface Props {
  label: string;
  /** Whether a tap outside or the escape key closes it. */
  dismissible?: boolean;
  children: ReactNode;
}

/** A panel in the middle of the screen, for `pages.openOverlay`. */
export function Dialog({ label, dismissible = true, children }: Props) {
  return (
    <Overlay dismissible={dismissible}>
      <div className={styles.dialog} role="dialog" aria-modal="true" aria-label={label}>
        {children}
      </div>
    </Overlay>
  );
}
