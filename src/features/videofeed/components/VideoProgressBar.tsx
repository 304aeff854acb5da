import { autorun } from "mobx";
import { observer } from "mobx-react-lite";
import { type PointerEvent, useEffect, useRef, useState } from "react";
import type { PlayerCore } from "../../../player/PlayerCore";
import frame from "../../../ui/frame.module.css";
import { keepTouches } from "../../../ui/keepTouches";
import { Slider } from "../../../ui/Slider";
import { formatClock } from "../formatClock";
import styles from "./VideoProgressBar.module.css";

interface Props {
  player: PlayerCore;
  onDragging?: (isDragging: boolean) => void;
}

/** In seconds. */
const STEP = 5;

export function VideoProgressBar({ player, onDragging }: Props) {
  const bar = useRef<HTMLDivElement>(null);
  /** The position under the finger, from 0 to 1. */
  const [aim, setAim] = useState<number>();
  const wasWanted = useRef(false);
  const isDragging = aim !== undefined;

  useEffect(() => (isDragging ? undefined : runWith(player, bar.current!)), [player, isDragging]);

  function take(event: PointerEvent<HTMLElement>) {
    // Keeps the pager from taking the drag for a swipe to another video.
    event.stopPropagation();
    if (player.duration === 0) return;
    event.currentTarget.setPointerCapture(event.pointerId);
    onDragging?.(true);
    // Pauses the video, which might end during the drag and give way to the next one.
    wasWanted.current = player.isWanted;
    player.pause();
    move(event);
  }

  function move(event: PointerEvent<HTMLElement>) {
    if (!event.currentTarget.hasPointerCapture(event.pointerId)) return;
    // Measures within the bar, since the fullscreen view may be rotated.
    const { offsetX } = event.nativeEvent;
    const share = Math.min(1, Math.max(0, offsetX / event.currentTarget.offsetWidth));
    bar.current!.style.setProperty("--share", String(share));
    setAim(share);
  }

  function release(event: PointerEvent<HTMLElement>) {
    if (aim === undefined) return;
    if (event.type === "pointerup") seekWithin(player, aim * player.duration);
    if (wasWanted.current) player.play();
    setAim(undefined);
    onDragging?.(false);
  }

  return (
    <div
      ref={(place) => keepTouches(place!)}
      className={styles.place}
      data-dragging={isDragging}
      onPointerDownCapture={take}
      onPointerMove={move}
      onPointerUp={release}
      onPointerCancel={release}
    >
      {isDragging && (
        <p className={styles.time}>
          {formatClock(aim * player.duration)} <i>/ {formatClock(player.duration)}</i>
        </p>
      )}
      <KeyedProgress player={player} />
      <div ref={bar} className={styles.bar} />
    </div>
  );
}

/** For arrow keys and screen readers. The value changes in steps, as each change is read out. */
const KeyedProgress = observer(({ player }: Props) => {
  const position = Math.floor(player.position / STEP) * STEP;
  return (
    <div className={frame.keyed}>
      <Slider
        label="播放进度"
        min={0}
        max={player.duration}
        step={STEP}
        value={position}
        valueText={`${formatClock(position)} / ${formatClock(player.duration)}`}
        onChange={(value) => seekWithin(player, value)}
      />
    </div>
  );
});

/** Never seeks to the very end, where the feed may go on to the next video. */
const seekWithin = (player: PlayerCore, position: number) =>
  player.seek(Math.min(position, player.duration - 0.2));

/** Moves the line with a browser animation, which needs no rendering by React. */
function runWith(player: PlayerCore, bar: HTMLElement): () => void {
  const line = bar.animate(
    { transform: ["scaleX(0)", "scaleX(1)"] },
    { pseudoElement: "::before", fill: "both" },
  );
  const stop = autorun(() => {
    const { state, duration, position } = player;
    // Keeps the line empty until the video's length is known.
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
