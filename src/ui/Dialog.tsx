import type { ReactNode } from "react";
import { usePage } from "../kernel/PageContext";
import { pages } from "../kernel/PageStack";
import styles from "./Dialog.module.css";

interface Props {
  label: string;
  /** Whether a tap outside or the escape key closes it. */
  dismissible?: boolean;
  children: ReactNode;
}

/** A panel in the middle of the screen, for `pages.openOverlay`. */
export function Dialog({ label, dismissible = true, children }: Props) {
  return (
    <Overlay label={label} dismissible={dismissible} className={styles.dialog}>
      {children}
    </Overlay>
  );
}

/** A panel that comes up from the bottom edge, for `pages.openOverlay`. */
export function BottomSheet({ label, children }: Props) {
  return (
    <Overlay label={label} dismissible className={styles.sheet}>
      {children}
    </Overlay>
  );
}

function Overlay({
  label,
  dismissible,
  className,
  children,
}: Props & { className: string | undefined }) {
  const page = usePage();
  const dismiss = () => dismissible && pages.remove(page);

  return (
    <div
      className={styles.scrim}
      onClick={(event) => event.target === event.currentTarget && dismiss()}
      onKeyDown={(event) => event.key === "Escape" && dismiss()}
      role="presentation"
    >
      <div className={className} role="dialog" aria-modal="true" aria-label={label}>
        {children}
      </div>
    </div>
  );
}
