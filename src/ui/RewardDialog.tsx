/*
 * Shows a modal card with a picture, a title, any extra content and one main button, plus petals
 * and rays when it is festive. The button removes the dialog's page and then runs the caller's
 * callback; no result is passed to the page stack. The close button and `dismissible` are separate
 * ways out, so a caller who wants the main button to be the only one must set `withoutClose` and
 * leave `dismissible` off.
 */
import type { CSSProperties, ReactNode } from "react";
import { usePage } from "../kernel/PageContext";
import { pages } from "../kernel/PageStack";
import { CloseButton } from "./CloseButton";
import { GradientButton } from "./GradientButton";
import { Overlay } from "./Overlay";
import styles from "./RewardDialog.module.css";

interface Props {
  title: string;
  picture: string;
  isFestive?: boolean;
  dismissible?: boolean;
  withoutClose?: boolean;
  buttonLabel: string;
  onButton?: () => void;
  note?: string;
  children?: ReactNode;
}

/** To be opened with `pages.openOverlay`. */
export function RewardDialog(props: Props) {
  const { title, picture, isFestive = false, dismissible = false, withoutClose = false } = props;
  const { buttonLabel, onButton, note, children } = props;
  const page = usePage();

  function proceed() {
    // Removal comes before the callback, so that a page opened by `onButton` follows it.
    pages.remove(page);
    onButton?.();
  }

  return (
    <Overlay dismissible={dismissible}>
      <div className={styles.dialog} role="dialog" aria-modal="true" aria-label={title}>
        {isFestive && <Celebration />}
        <section className={styles.card}>
          <img className={styles.picture} src={picture} alt="" width={112} height={112} />
          <h1>{title}</h1>
          {children}
          <GradientButton className={styles.button} onClick={proceed}>
            {buttonLabel}
          </GradientButton>
          {note && <small>{note}</small>}
        </section>
        {!withoutClose && <CloseButton className={styles.close} size={18} />}
      </div>
    </Overlay>
  );
}

/**
 * Horizontal and vertical offset in pixels, then full turns, negative for the other direction: the
 * first entry becomes `--x: -150px`, `--y: -90px` and `--turns: 2turn`. The horizontal offset is
 * also the React key, so no two petals may share it.
 */
const PETALS = [
  [-150, -90, 2],
  [-120, 40, -1],
  [-96, -150, 1],
  [-70, 130, 2],
  [-44, -190, -2],
  [-160, 120, 1],
  [10, -210, 1],
  [48, -170, -1],
  [84, -120, 2],
  [70, 150, -2],
  [120, 60, 1],
  [150, -70, -1],
  [160, 130, 2],
  [112, -180, 1],
] as const;

const Celebration = () => (
  <div className={styles.celebration} aria-hidden>
    <div className={styles.rays} />
    {PETALS.map(([x, y, turns]) => (
      <i
        key={x}
        style={{ "--x": `${x}px`, "--y": `${y}px`, "--turns": `${turns}turn` } as CSSProperties}
      />
    ))}
  </div>
);
