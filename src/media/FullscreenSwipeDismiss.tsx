/*
 * Connects `FullscreenMotion` to the page's elements: the motion plays the arrival on mounting,
 * follows the fingers on the stage, and plays the departure through the page's scope. The bars lie
 * outside the stage, so they don't move with it and touches on them don't start a drag.
 */
import { type ReactNode, useEffectEvent, useLayoutEffect, useRef } from "react";
import { usePage } from "../kernel/PageContext";
import { pages } from "../kernel/PageStack";
import { trackFingers } from "../ui/trackFingers";
import { FullscreenMotion, type FullscreenMotionOptions } from "./FullscreenMotion";
import styles from "./FullscreenSwipeDismiss.module.css";

interface Props extends FullscreenMotionOptions {
  /** Buttons and texts over the pictures. Hidden while a picture is dragged down. */
  bars?: ReactNode;
  children: ReactNode;
}

export function FullscreenSwipeDismiss({ bars, children, ...pictures }: Props) {
  const page = usePage();
  const stage = useRef<HTMLDivElement>(null);
  const backdrop = useRef<HTMLDivElement>(null);
  // Gives the motion the latest props without making them a dependency. Otherwise each render
  // would start a new motion and play the arrival again.
  const current = useEffectEvent(() => pictures);

  // Runs before the browser paints, and `arrive` hides the stage before its first wait, so the
  // large picture doesn't flash up ahead of its flight.
  useLayoutEffect(() => {
    const motion = new FullscreenMotion(
      stage.current!,
      backdrop.current!,
      () => current(),
      () => pages.remove(page),
    );
    void motion.arrive();
    page.scope.add(() => void motion.leave());
    return trackFingers(stage.current!, motion);
  }, [page]);

  return (
    <div className={styles.root}>
      <div ref={backdrop} className={styles.backdrop} />
      <div ref={stage} className={styles.stage}>
        {children}
      </div>
      <div className={styles.bars}>{bars}</div>
    </div>
  );
}
