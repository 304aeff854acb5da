/*
 * Shows its children in a labelled modal dialog on an overlay. Unless `dismissible` is false, the
 * overlay is told that it may be dismissed.
 */
import type { ReactNode } from "react";
import styles from "./Dialog.module.css";
import { Overlay } from "./Overlay";

interface Props {
  label: string;
  dismissible?: boolean;
  children: ReactNode;
}

/** To be opened with `pages.openOverlay`. */
export function Dialog({ label, dismissible = true, children }: Props) {
  return (
    <Overlay dismissible={dismissible}>
      <div className={styles.dialog} role="dialog" aria-modal="true" aria-label={label}>
        {children}
      </div>
    </Overlay>
  );
}
