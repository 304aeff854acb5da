import { type PointerEvent, type ReactNode, useRef, useState } from "react";
import { usePage } from "../kernel/PageContext";
import { pages } from "../kernel/PageStack";
import { Overlay } from "./Overlay";
import styles from "./BottomSheet.module.css";

/** Dragged down this far, or this fast, the sheet goes. */
const DISMISS_DISTANCE = 100;
const DISMISS_PIXELS_PER_MS = 0.6;
/** Less is a tap by an unsteady finger. */
const DRAG_START = 8;

interface Props {
  label: string;
  /** As for `Overlay`. */
  isClear?: boolean | undefined;
  children: ReactNode;
}

/**
 * A panel that comes up from the bottom edge, for `pages.openOverlay`. A drag anywhere on it moves it;
 * what scrolls inside allows that with its own `touch-action`.
 */
export function BottomSheet({ label, isClear, children }: Props) {
  const page = usePage();
  const start = useRef({ y: 0, time: 0 });
  const [offset, setOffset] = useState(0);

  function begin(event: PointerEvent) {
    start.current = { y: event.clientY, time: event.timeStamp };
  }

  function move(event: PointerEvent) {
    const distance = event.clientY - start.current.y;
    if (event.buttons === 0 || (offset === 0 && distance < DRAG_START)) return;
    // From here on the pointer belongs to the sheet, so that letting go presses no button.
    event.currentTarget.setPointerCapture(event.pointerId);
    setOffset(Math.max(distance, 1));
  }

  function end(event: PointerEvent) {
    const speed = offset / (event.timeStamp - start.current.time);
    setOffset(0);
    if (offset > DISMISS_DISTANCE || speed > DISMISS_PIXELS_PER_MS) pages.remove(page);
  }

  return (
    <Overlay dismissible isClear={isClear}>
      <div
        className={styles.sheet}
        style={offset > 0 ? { translate: `0 ${offset}px`, transition: "none" } : undefined}
        role="dialog"
        aria-modal="true"
        aria-label={label}
        onPointerDown={begin}
        onPointerMove={move}
        onPointerUp={end}
        onPointerCancel={() => setOffset(0)}
      >
        {children}
      </div>
    </Overlay>
  );
}
