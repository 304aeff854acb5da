import { type MouseEvent, type ReactNode, useEffect, useRef } from "react";
import { usePage } from "../kernel/PageContext";
import { pages } from "../kernel/PageStack";
import { useKeyboardHeight } from "../platform/useKeyboardHeight";
import styles from "./Overlay.module.css";
import { useEscape } from "./useEscape";

interface Props {
  dismissible: boolean;
  /** Doesn't dim the page below. The content must make room for the keyboard itself. */
  isClear?: boolean | undefined;
  children: ReactNode;
}

export function Overlay({ dismissible, isClear = false, children }: Props) {
  const page = usePage();
  const dismiss = () => dismissible && void pages.leave(page);

  // A link from outside must not close an overlay that can't be dismissed.
  useEffect(() => (dismissible ? undefined : page.stayWhile(() => true)), [page, dismissible]);

  useEscape(dismiss);

  const typedIn = useRef<HTMLElement>(null);

  /** A tap outside closes the keyboard first, since somebody who types isn't done with the overlay. */
  function tap({ target, currentTarget }: MouseEvent) {
    if (target !== currentTarget) return;
    if (typedIn.current) typedIn.current.blur();
    else dismiss();
  }

  const keyboardHeight = useKeyboardHeight();
  return (
    <>
      {!isClear && <div className={styles.ground} />}
      <div
        className={styles.frame}
        style={isClear ? undefined : { paddingBottom: keyboardHeight }}
        // By the time of the click, the field may have lost the focus.
        onPointerDown={() => (typedIn.current = document.querySelector(":read-write:focus"))}
        onClick={tap}
        role="presentation"
      >
        {children}
      </div>
    </>
  );
}
