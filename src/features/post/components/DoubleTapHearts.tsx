/*
 * Detects double taps on its children, lets a small fan of hearts rise from the spot and tells the
 * owner. Each heart lives in state until its animation ends.
 */
import { type CSSProperties, type MouseEvent, type ReactNode, useRef, useState } from "react";
import { haptics } from "../../../platform/haptics";
import { HeartIcon } from "../../../posts/HeartIcon";
import styles from "./DoubleTapHearts.module.css";

/** A second tap so soon after the first, and so near, makes a double tap. */
export const DOUBLE_TAP_MS = 280;
const DOUBLE_TAP_PIXELS = 24;

interface Props {
  onDoubleTap: () => void;
  children: ReactNode;
}

interface Heart {
  readonly id: number;
  readonly style: CSSProperties;
}

/** Lets hearts rise where the person taps twice. */
export function DoubleTapHearts({ onDoubleTap, children }: Props) {
  const [hearts, setHearts] = useState<readonly Heart[]>([]);
  // The infinite gap keeps the first tap from counting as a second one.
  const lastTap = useRef({ time: -Infinity, x: 0, y: 0 });
  const nextId = useRef(0);

  function tap({ timeStamp, clientX, clientY, currentTarget }: MouseEvent) {
    const { time, x, y } = lastTap.current;
    // Stored on every tap, so a quick third tap pairs with the second and sends up another burst.
    lastTap.current = { time: timeStamp, x: clientX, y: clientY };
    const isNear = Math.hypot(clientX - x, clientY - y) <= DOUBLE_TAP_PIXELS;
    if (timeStamp - time > DOUBLE_TAP_MS || !isNear) return;

    // `currentTarget` is the wrapper, not the child that was hit, so the hearts are placed
    // relative to the wrapper.
    const { left, top } = currentTarget.getBoundingClientRect();
    // Gives 3 to 5 hearts. With 3, the sides are -0.5, 0 and 0.5; the count never drops to 1,
    // which would divide by zero below.
    const count = 3 + random(3);
    const burst = Array.from({ length: count }, (_, index) => ({
      id: nextId.current++,
      style: flightFrom(clientX - left, clientY - top, index / (count - 1) - 0.5),
    }));
    haptics.medium();
    // Adds to the latest list, so hearts still in flight from an earlier burst stay.
    setHearts((others) => [...others, ...burst]);
    onDoubleTap();
  }

  const remove = (id: number) => setHearts((all) => all.filter((heart) => heart.id !== id));

  return (
    <div className={styles.place} onClick={tap} role="presentation">
      {children}
      {hearts.map(({ id, style }) => (
        <span key={id} className={styles.heart} style={style} onAnimationEnd={() => remove(id)}>
          <HeartIcon isFilled size={50} />
        </span>
      ))}
    </div>
  );
}

/** `side` goes from -0.5, the left end of the fan, to 0.5. */
function flightFrom(x: number, y: number, side: number) {
  // A side of 0.5 tilts the heart 25 degrees and sends it 75px right and 60 to 149px up.
  return {
    left: x,
    top: y,
    rotate: `${side * 50}deg`,
    animationDuration: `${800 + random(200)}ms`,
    "--way": `${side * 150}px ${-60 - random(90)}px`,
  } as CSSProperties;
}

const random = (below: number) => Math.floor(Math.random() * below);
