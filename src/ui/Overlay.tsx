import { type ReactNode, useEffect, useEffectEvent } from "react";
import { usePage } from "../kernel/PageContext";
import { pages } from "../kernel/PageStack";
import { useKeyboardHeight } from "../platform/useKeyboardHeight";
import styles from "./Overlay.module.css";

interface Props {
  /** Whether a tap outside or the escape key closes it. */
  dismissible: boolean;
  /** Leaves the page below in the light, and the keyboard to what it holds. */
  isClear?: boolean | undefined;
  children: ReactNode;
}

/** Dims what lies below a dialog or sheet, and keeps it clear of the on-screen keyboard. */
export function Overlay({ dismissible, isClear = false, children }: Props) {
  const page = usePage();
  const dismiss = () => dismissible && void pages.leave(page);

  // A link from outside doesn't close an overlay that needs an answer.
  useEffect(() => (dismissible ? undefined : page.stayWhile(() => true)), [page, dismissible]);

  // The keyboard's focus may lie outside the scrim, on the layer that holds it.
  const onKeyDown = useEffectEvent(({ key }: KeyboardEvent) => {
    if (key === "Escape" && page === pages.top) dismiss();
  });
  useEffect(() => {
    const listen = (event: KeyboardEvent) => onKeyDown(event);
    window.addEventListener("keydown", listen);
    return () => window.removeEventListener("keydown", listen);
  }, []);

  const keyboardHeight = useKeyboardHeight();
  return (
    <>
      {!isClear && <div className={styles.ground} />}
      <div
        className={styles.frame}
        style={isClear ? undefined : { paddingBottom: keyboardHeight }}
        onClick={({ target, currentTarget }) => target === currentTarget && dismiss()}
        role="presentation"
      >
        {children}
      </div>
    </>
  );
}
