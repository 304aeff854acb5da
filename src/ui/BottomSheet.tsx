import { type PointerEvent, type ReactNode, useEffect, useRef, useState } from "react";
import { usePage } from "../kernel/PageContext";
import { pages } from "../kernel/PageStack";
import { keepTouches } from "./keepTouches";
import { Overlay } from "./Overlay";
import styles from "./BottomSheet.module.css";

/** In pixels. */
const DISMISS_DISTANCE = 100;
const DISMISS_PIXELS_PER_MS = 0.6;
/** A shorter drag, in pixels, is a tap by an unsteady finger. */
const DRAG_START = 8;

interface Props {
  label: string;
  /** Whether a tap outside, a drag or the escape key closes the sheet. */
  dismissible?: boolean;
  /** Leaves the page below undimmed, and makes no room for the keyboard. */
  isClear?: boolean | undefined;
  /**
   * Called with how far a finger has dragged the sheet down, in pixels, and with 0 once the finger is gone.
   */
  onDrag?: (distance: number) => void;
  children: ReactNode;
}

/** A panel that slides up from the bottom edge, for `pages.openOverlay`. */
export function BottomSheet({ label, dismissible = true, isClear, onDrag, children }: Props) {
  const page = usePage();
  const sheet = useRef<HTMLDivElement>(null);
  /** Where and when the finger came down, if it may drag the sheet. */
  const start = useRef<{ y: number; time: number }>(undefined);
  const isHeld = useRef(false);
  const [offset, setOffset] = useState(0);

  useEffect(() => keepTouches(sheet.current!, () => isHeld.current), []);

  function begin({ clientY: y, timeStamp: time, target, currentTarget }: PointerEvent) {
    const isForSheet = dismissible && !scrolls(target as Element, currentTarget);
    start.current = isForSheet ? { y, time } : undefined;
  }

  function move(event: PointerEvent) {
    if (!start.current || event.buttons === 0) return;
    const distance = event.clientY - start.current.y;
    if (!isHeld.current && distance < DRAG_START) return;
    // Captures the pointer, so that lifting the finger presses no button.
    isHeld.current = true;
    event.currentTarget.setPointerCapture(event.pointerId);
    drag(Math.max(distance, 1));
  }

  function end(event: PointerEvent) {
    if (!start.current || !isHeld.current) return;
    const speed = offset / (event.timeStamp - start.current.time);
    letGo();
    if (offset > DISMISS_DISTANCE || speed > DISMISS_PIXELS_PER_MS) void pages.leave(page);
  }

  function letGo() {
    isHeld.current = false;
    drag(0);
  }

  function drag(distance: number) {
    setOffset(distance);
    onDrag?.(distance);
  }

  return (
    <Overlay dismissible={dismissible} isClear={isClear}>
      <div
        ref={sheet}
        className={styles.sheet}
        style={offset > 0 ? { translate: `0 ${offset}px`, transition: "none" } : undefined}
        role="dialog"
        aria-modal="true"
        aria-label={label}
        onPointerDown={begin}
        onPointerMove={move}
        onPointerUp={end}
        onPointerCancel={letGo}
      >
        {children}
      </div>
    </Overlay>
  );
}

function scrolls(part: Element, sheet: Element): boolean {
  if (part === sheet) return false;
  return (
    getComputedStyle(part).touchAction.includes("pan-y") || scrolls(part.parentElement!, sheet)
  );
}
