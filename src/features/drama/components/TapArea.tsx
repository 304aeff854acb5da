import { observer } from "mobx-react-lite";
import { type CSSProperties, type MouseEvent, useRef, useState } from "react";
import { haptics } from "../../../platform/haptics";
import { HeartIcon } from "../../../posts/HeartIcon";
import type { VideoItemController } from "../VideoItemController";
import { PlayerMark } from "./PlayerMark";
import styles from "./TapArea.module.css";

/** A second tap so soon after the first, and so near, makes a double tap. */
const DOUBLE_TAP_MS = 280;
const DOUBLE_TAP_PIXELS = 48;

interface Heart {
  readonly id: number;
  readonly style: CSSProperties;
}

interface Props {
  item: VideoItemController;
  mayLike: boolean;
}

/** A tap plays or pauses the video, and a double tap likes it: a heart flies up from the finger. */
export const TapArea = observer(({ item, mayLike }: Props) => {
  const { shown } = item;
  const [hearts, setHearts] = useState<readonly Heart[]>([]);
  const last = useRef({ time: -Infinity, x: 0, y: 0 });
  const waiting = useRef<ReturnType<typeof setTimeout>>(undefined);

  function tap({ timeStamp, clientX: x, clientY: y, detail }: MouseEvent) {
    const isNear = Math.hypot(x - last.current.x, y - last.current.y) <= DOUBLE_TAP_PIXELS;
    const isSecond = timeStamp - last.current.time <= DOUBLE_TAP_MS && isNear;
    last.current = { time: timeStamp, x, y };
    clearTimeout(waiting.current);
    // A keyboard presses once and means it.
    if (detail === 0 || !mayLike) item.togglePlay();
    else if (isSecond) like(x, y);
    else waiting.current = setTimeout(item.togglePlay, DOUBLE_TAP_MS);
  }

  function like(x: number, y: number) {
    const style = {
      left: x,
      top: y,
      rotate: `${between(-12, 12)}deg`,
      "--drift": `${between(-30, 30)}px`,
    };
    setHearts((others) => [...others, { id: last.current.time, style }]);
    if (shown.isLiked) haptics.light();
    else {
      haptics.medium();
      shown.likeByDoubleTap();
    }
  }

  const remove = (id: number) => setHearts((all) => all.filter((heart) => heart.id !== id));

  return (
    <>
      <button
        type="button"
        className={styles.area}
        aria-label={item.pausedByUser ? "播放" : "暂停"}
        onClick={tap}
      >
        <PlayerMark item={item} />
      </button>
      {hearts.map(({ id, style }) => (
        <span key={id} className={styles.heart} style={style} onAnimationEnd={() => remove(id)}>
          <HeartIcon isFilled size={88} />
        </span>
      ))}
    </>
  );
});

const between = (from: number, to: number) => from + Math.random() * (to - from);
