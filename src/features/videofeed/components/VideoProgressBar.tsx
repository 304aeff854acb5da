import { autorun } from "mobx";
import { type PointerEvent, useEffect, useRef, useState } from "react";
import type { PlayerCore } from "../../../player/PlayerCore";
import { keepTouches } from "../../../ui/keepTouches";
import { formatMs } from "../formatMs";
import styles from "./VideoProgressBar.module.css";

interface Props {
  player: PlayerCore;
  /** While the finger chooses a place, whatever lies around the bar may give way. */
  onDragging?: (isDragging: boolean) => void;
}

/** How far the video has come. It thickens under the finger, which can go on to anywhere else. */
export function VideoProgressBar({ player, onDragging }: Props) {
  const bar = useRef<HTMLDivElement>(null);
  /** The place under the finger, from 0 to 1. */
  const [aim, setAim] = useState<number>();
  const wasWanted = useRef(false);
  const isDragging = aim !== undefined;

  useEffect(() => (isDragging ? undefined : runWith(player, bar.current!)), [player, isDragging]);

  function take(event: PointerEvent<HTMLElement>) {
    // Else the pager takes the finger too.
    event.stopPropagation();
    if (player.duration === 0) return;
    event.currentTarget.setPointerCapture(event.pointerId);
    onDragging?.(true);
    // Else it might end, and another take its place under the finger.
    wasWanted.current = player.isWanted;
    player.pause();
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
    if (wasWanted.current) player.play();
    setAim(undefined);
    onDragging?.(false);
  }

  return (
    <div
      ref={(place) => keepTouches(place!)}
      className={styles.place}
      data-dragging={isDragging}
      role="slider"
      aria-label="播放进度"
      aria-valuemin={0}
      aria-valuemax={Math.round(player.duration)}
      aria-valuenow={Math.round(player.position)}
      onPointerDownCapture={take}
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

/** The line runs by itself, which costs the page nothing; the video's news keep it in step. */
function runWith(player: PlayerCore, bar: HTMLElement): () => void {
  const line = bar.animate(
    { transform: ["scaleX(0)", "scaleX(1)"] },
    { pseudoElement: "::before", fill: "both" },
  );
  const stop = autorun(() => {
    const { state, duration, position } = player;
    // Nothing of a video is over while nobody knows how long it is.
    line.effect!.updateTiming({ duration: (duration || Infinity) * 1000 });
    line.currentTime = position * 1000;
    if (state === "playing") line.play();
    else line.pause();
  });
  return () => {
    stop();
    line.cancel();
  };
}
