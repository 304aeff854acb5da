/*
 * Turns clicks on a button around the PlayerMark into play, pause or like. With mayLike they go
 * through the double-tap hook, which gets togglePlay too; otherwise they reach togglePlay
 * directly.
 */
import { observer } from "mobx-react-lite";
import { useDoubleTapLike } from "../../../posts/useDoubleTapLike";
import type { VideoItemController } from "../VideoItemController";
import { PlayerMark } from "./PlayerMark";
import styles from "./TapArea.module.css";

interface Props {
  item: VideoItemController;
  mayLike: boolean;
}

/** A tap plays or pauses the video, and a double tap likes it. */
export const TapArea = observer(({ item, mayLike }: Props) => {
  // Called even when mayLike is false, since hooks must run on each render. togglePlay can be
  // handed over bare because the controller binds its methods.
  const { tap, hearts } = useDoubleTapLike(item.shown, item.togglePlay);
  return (
    <>
      <button
        type="button"
        className={styles.area}
        aria-label={item.pausedByUser ? "播放" : "暂停"}
        onClick={mayLike ? tap : item.togglePlay}
      >
        <PlayerMark item={item} />
      </button>
      {hearts}
    </>
  );
});
