/*
 * Draws the messages that `CustomSnackBar` holds: toasts, one notice and one action bar. As an
 * observer it renders again when they change, and taps and swipes go back to `CustomSnackBar`,
 * which decides what is still shown. Only the drag of the action bar is state of its own.
 */
import { observer } from "mobx-react-lite";
import { type CSSProperties, type PointerEvent, useState } from "react";
import { useKeyboardHeight } from "../platform/useKeyboardHeight";
import { type ActionBar, CustomSnackBar, type Notice } from "./CustomSnackBar";
import { Icon } from "./Icon";
import logo from "./assets/logo-mark.svg";
import styles from "./SnackBarLayer.module.css";

/** A move of more than this many pixels in one event is a swipe. */
const SWIPE_STEP = 4;

/**
 * `verticalFactor` sets both the position and the toast's own shift: 0.5 gives `--top: 50%` and a
 * shift of -50%, which centres it, while 1 gives 100% and -100%, which keeps it inside the lower
 * edge.
 */
export const SnackBarLayer = observer(() => (
  <div role="status" className={styles.layer}>
    {CustomSnackBar.toasts.map(({ id, text, icon, verticalFactor }) => (
      <div
        key={id}
        className={styles.toast}
        style={
          {
            "--top": `${verticalFactor * 100}%`,
            translate: `-50% ${verticalFactor * -100}%`,
          } as CSSProperties
        }
      >
        {icon && <Icon name={icon} size={20} />}
        {text}
      </div>
    ))}
    {CustomSnackBar.notice && <NoticeView notice={CustomSnackBar.notice} />}
    {CustomSnackBar.actionBar && <ActionBarView bar={CustomSnackBar.actionBar} />}
  </div>
));

function NoticeView({ notice }: { notice: Notice }) {
  const { title, text, open } = notice;
  // With nothing to open, the notice is plain text, without a tap or swipe handler.
  if (!open)
    return (
      <div className={styles.notice}>
        <strong>{title}</strong>
        {text}
      </div>
    );

  function closeOnSwipeUp({ buttons, movementY }: PointerEvent) {
    // `buttons` is 0 while a mouse merely hovers. Upward movement is negative, so -5 closes the
    // notice and -4 doesn't.
    if (buttons > 0 && movementY < -SWIPE_STEP) CustomSnackBar.removeNotice(notice);
  }

  return (
    <button
      type="button"
      className={styles.notice}
      onPointerMove={closeOnSwipeUp}
      onClick={() => {
        CustomSnackBar.removeNotice(notice);
        open();
      }}
    >
      <img src={logo} alt="" width={36} height={36} />
      <strong>{title}</strong>
      <span>{text}</span>
    </button>
  );
}

/** A sideways swipe longer than this many pixels closes the bar. */
const DISMISS_DISTANCE = 80;

function ActionBarView({ bar }: { bar: ActionBar }) {
  // Where the drag began, or undefined when there is none. The move handler compares with
  // undefined because 0 is a valid position.
  const [start, setStart] = useState<number>();
  const [offset, setOffset] = useState(0);
  const keyboardHeight = useKeyboardHeight();

  function begin(event: PointerEvent) {
    setStart(event.clientX);
  }

  // Ends a drag in either direction: an offset of 80 springs back, 81 or -81 closes the bar. It
  // may run twice for one drag, on lifting and on leaving, but by then the offset is back at 0.
  function end() {
    if (Math.abs(offset) > DISMISS_DISTANCE) CustomSnackBar.dismissActionBar();
    setStart(undefined);
    setOffset(0);
  }

  return (
    <div
      className={styles.actionBar}
      style={{ translate: `${offset}px`, "--keyboard": `${keyboardHeight}px` } as CSSProperties}
      onPointerDown={begin}
      onPointerMove={(event) => start !== undefined && setOffset(event.clientX - start)}
      onPointerUp={end}
      onPointerCancel={end}
      onPointerLeave={end}
    >
      <span>{bar.text}</span>
      <button
        type="button"
        onClick={() => {
          // The bar goes before its action runs, so the action can show another one.
          CustomSnackBar.withdraw(bar);
          bar.action();
        }}
      >
        {bar.label}
      </button>
    </div>
  );
}
