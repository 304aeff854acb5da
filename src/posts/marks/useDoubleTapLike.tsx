/*
 * Tells single taps from double taps on a post. A single tap waits `DOUBLE_TAP_MS` before `onTap`
 * runs, so that a second tap can cancel it. A double tap likes the post and adds a heart at that
 * spot, which is removed when its animation ends.
 */
import { type CSSProperties, type MouseEvent, type ReactNode, useRef, useState } from "react";
import { haptics } from "../../platform/haptics";
import styles from "./useDoubleTapLike.module.css";
import { HeartIcon } from "./HeartIcon";
import type { PostOnShow } from "../PostOnShow";

export const DOUBLE_TAP_MS = 280;
const DOUBLE_TAP_PIXELS = 48;

interface Heart {
  readonly id: number;
  readonly style: CSSProperties;
}

export function useDoubleTapLike(shown: PostOnShow, onTap?: () => void) {
  const [hearts, setHearts] = useState<readonly Heart[]>([]);
  // An infinitely old time keeps the first tap from counting as a second one.
  const last = useRef({ time: -Infinity, x: 0, y: 0 });
  const waiting = useRef<ReturnType<typeof setTimeout>>(undefined);

  function tap({ timeStamp, clientX: x, clientY: y, currentTarget, detail }: MouseEvent) {
    const isNear = Math.hypot(x - last.current.x, y - last.current.y) <= DOUBLE_TAP_PIXELS;
    const isSecond = timeStamp - last.current.time <= DOUBLE_TAP_MS && isNear;
    // Updated at every tap, so quick taps at 1000, 1200 and 1400 ms on one spot like twice: the
    // third is again a second tap.
    last.current = { time: timeStamp, x, y };
    // Also cancels when the taps are too far apart, so two such quick taps call `onTap` once.
    clearTimeout(waiting.current);
    const { left, top } = currentTarget.getBoundingClientRect();
    // `detail` is 0 for a key press.
    if (detail === 0) onTap?.();
    else if (isSecond) like(x - left, y - top);
    else if (onTap) waiting.current = setTimeout(onTap, DOUBLE_TAP_MS);
  }

  function like(left: number, top: number) {
    const drift = `${between(-30, 30)}px`;
    const style = { left, top, rotate: `${between(-12, 12)}deg`, "--drift": drift };
    // `tap` has already stored this tap's time, which serves as the heart's key and lets `remove`
    // find it.
    setHearts((others) => [...others, { id: last.current.time, style }]);
    // Read before the like below, which may change it.
    if (shown.isLiked) haptics.light();
    else haptics.medium();
    shown.likeByDoubleTap();
  }

  const remove = (id: number) => setHearts((all) => all.filter((heart) => heart.id !== id));

  const view: ReactNode = hearts.map(({ id, style }) => (
    <span key={id} className={styles.heart} style={style} onAnimationEnd={() => remove(id)}>
      <HeartIcon isFilled size={88} />
    </span>
  ));
  return { tap, hearts: view };
}

const between = (from: number, to: number) => from + Math.random() * (to - from);
