import { type PointerEvent, useEffect, useRef, useState } from "react";
import type { PlayerCore } from "../../../player/PlayerCore";
import { formatMs } from "../formatMs";
import styles from "./DramaVideoProgressBar.module.css";

interface Props {
  player: PlayerCore;
  /** While the finger chooses a place, whatever lies around the bar may give way. */
  onDragging?: (isDragging: boolean) => void;
}

/** How far the video has come. It thickens under the finger, which can go on to anywhere else. */
export function DramaVideoProgressBar({ player, onDragging }: Props) {
  const bar = useRef<HTMLDivElement>(null);
  /** The place under the finger, from 0 to 1. */
  const [aim, setAim] = useState<number>();
  const isDragging = aim !== undefined;

  useEffect(() => {
    if (isDragging) return;
    let frame = 0;
    // The element's own clock runs smoothly; its events come four times a second.
    const follow = () => {
      const { currentTime, duration } = player.video;
      const share = duration > 0 ? currentTime / duration : 0;
      bar.current!.style.setProperty("--share", String(share));
      frame = requestAnimationFrame(follow);
    };
    follow();
    return () => cancelAnimationFrame(frame);
  }, [player, isDragging]);

  function take(event: PointerEvent<HTMLElement>) {
    if (player.duration === 0) return;
    event.currentTarget.setPointerCapture(event.pointerId);
    onDragging?.(true);
    move(event);
  }

  function move(event: PointerEvent<HTMLElement>) {
    if (!event.currentTarget.hasPointerCapture(event.pointerId)) return;
    // The bar's own measure, since the whole screen may be turned.
    const { offsetX } = event.nativeEvent;
    const share = Math.min(1, Math.max(0, offsetX / event.currentTarget.offsetWidth));
    bar.current!.style.setProperty("--share", String(share));
    setAim(share);
  }

  function release(event: PointerEvent<HTMLElement>) {
    if (aim === undefined) return;
    if (event.type === "pointerup")
      player.seek(Math.min(aim * player.duration, player.duration - 0.2));
    setAim(undefined);
    onDragging?.(false);
  }

  return (
    <div
      className={styles.place}
      data-dragging={isDragging}
      role="slider"
      aria-label="播放进度"
      aria-valuemin={0}
      aria-valuemax={Math.round(player.duration)}
      aria-valuenow={Math.round(player.position)}
      // Else the pager takes the finger too.
      onPointerDownCapture={(event) => event.stopPropagation()}
      onPointerDown={take}
      onPointerMove={move}
      onPointerUp={release}
      onPointerCancel={release}
    >
      {isDragging && (
        <p className={styles.time}>
          {formatMs(aim * player.duration * 1000)} <i>/ {formatMs(player.duration * 1000)}</i>
        </p>
      )}
      <div ref={bar} className={styles.bar} />
    </div>
  );
}
