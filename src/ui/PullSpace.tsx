/*
 * Moves its children down as a list is pulled and shows a spinner in the gap. `followFinger`
 * passes the touches to `pull`, whose observable values come back here as the offset.
 */
import { observer } from "mobx-react-lite";
import { type ReactNode, type RefObject, useEffect } from "react";
import { OPEN, type PullToRefresh } from "./PullToRefresh";
import styles from "./PullSpace.module.css";
import { Spinner } from "./Spinner";

interface Props {
  pull: PullToRefresh;
  /** Whether the list is refreshing. The indicator then shows even if nobody has pulled. */
  isRefreshing?: boolean;
  scroller: RefObject<HTMLElement | null>;
  children: ReactNode;
}

export const PullSpace = observer(({ pull, isRefreshing = false, scroller, children }: Props) => {
  useEffect(() => followFinger(scroller.current!, pull), [scroller, pull]);
  // A refresh started by the pull sets its own opening. `OPEN` is used only for one that began
  // elsewhere.
  const isWaiting = isRefreshing && !pull.isRunning;
  const opening = isWaiting ? OPEN : pull.opening;

  // The spinner grows with the gap: an opening of 11 gives half its size, and from 22 on it is
  // full.
  return (
    <div
      className={styles.space}
      data-pulled={pull.distance > 0 && !pull.isRunning}
      style={opening > 0 ? { transform: `translateY(${opening}px)` } : undefined}
    >
      {opening > 0 && (
        <span className={styles.indicator} style={{ scale: Math.min(opening / 22, 1) }}>
          <Spinner size={22} label="正在刷新" />
        </span>
      )}
      {children}
    </div>
  );
});

function followFinger(element: HTMLElement, pull: PullToRefresh): () => void {
  const ending = new AbortController();
  const options = { signal: ending.signal, passive: true };
  // One function for all touches, since adding the same listener to a target again has no effect.
  // A new one for each touch would pile up.
  const end = () => pull.end();

  element.addEventListener(
    "touchstart",
    ({ touches: [finger], target }) => {
      pull.begin(finger!.clientX, finger!.clientY, element.scrollTop);
      // If the refresh removes the target, later events of the touch don't reach the list.
      for (const type of ["touchend", "touchcancel"]) target!.addEventListener(type, end, options);
    },
    options,
  );
  element.addEventListener(
    "touchmove",
    ({ touches: [finger] }) => pull.move(finger!.clientX, finger!.clientY),
    options,
  );
  // The one signal removes all listeners, including those on the targets of touches.
  return () => {
    ending.abort();
    pull.stop();
  };
}
