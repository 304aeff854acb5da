/*
 * Covers the video with one large button that plays or pauses it and shows the player's mark.
 */
import { observer } from "mobx-react-lite";
import { useDoubleTapLike } from "../../../posts/marks/useDoubleTapLike";
import type { VideoItemController } from "../VideoItemController";
import { PlayerMark } from "./PlayerMark";
import styles from "./TapArea.module.css";

interface Props {
  item: VideoItemController;
  /** The distance from the top of the screen to the middle of the video, in pixels. */
  middle: number;
}

export const TapArea = observer(({ item, middle }: Props) => {
  // Private posts skip this tap handler and toggle playback directly, so a double tap can't like
  // them. The button's grid row is twice the middle: for 300 it is 600 pixels high, centred on
  // 300.
  const { tap, hearts } = useDoubleTapLike(item.shown, item.togglePlay);
  return (
    <>
      <button
        type="button"
        className={styles.area}
        style={{ gridTemplateRows: `${2 * middle}px` }}
        aria-label={item.isPaused ? "播放" : "暂停"}
        onClick={item.isPrivate ? item.togglePlay : tap}
      >
        <PlayerMark item={item} />
      </button>
      {hearts}
    </>
  );
});
