/*
 * Draws one video of the feed in layers: the cover, the video over it, a button that plays or
 * pauses, and the texts and actions. The player belongs to the item's controller and brings its
 * own video element, which is merely placed here. An item without a player therefore still shows
 * its cover and its actions, but no progress bar.
 */
import { observer } from "mobx-react-lite";
import { useLayoutEffect, useRef, useState } from "react";
import { CachedImage } from "../../media/CachedImage";
import { openPersonPage } from "../../posts/openPersonPage";
import { coverOf } from "../../posts/Post";
import { Icon } from "../../ui/Icon";
import { Spinner } from "../../ui/Spinner";
import { DescriptionPanel } from "./components/DescriptionPanel";
import { DramaVideoProgressBar } from "./components/DramaVideoProgressBar";
import { RightActionsBar } from "./components/RightActionsBar";
import { useScreenSize } from "./useScreenSize";
import type { VideoItemController } from "./VideoItemController";
import { isUpright, videoBox } from "./videoLayout";
import styles from "./VideoItem.module.css";

/** What the comment bar takes at the bottom. */
const BOTTOM = 56;

interface Props {
  item: VideoItemController;
  isActive: boolean;
  /**
   * True asks for the input at once, as the button for writing does; the description and the
   * actions pass false.
   */
  onComments: (focusInput: boolean) => void;
}

/** One page of the feed: the video, and over it what one can do with it. */
export const VideoItem = observer(({ item, isActive, onComments }: Props) => {
  const { post, player, aspect } = item;
  const screen = useScreenSize();
  // Set by the progress bar during a drag and passed on as a data attribute, so the stylesheet can
  // react to it.
  const [isSeeking, setSeeking] = useState(false);
  // An empty URL falls back as well, which ?? would not do.
  const cover = post.homeVideoCoverUrl || coverOf(post);

  // The cover reports its ratio once loaded, 1080 by 1920 giving 0.5625. The box is laid out from
  // the item's aspect, and the blurred or plain look behind it is left to the stylesheet.
  return (
    <article className={styles.item} aria-label={post.title} data-seeking={isSeeking}>
      {!isUpright(aspect) && <CachedImage className={styles.backdrop} url={cover} />}
      <div className={styles.box} style={videoBox(aspect, screen, BOTTOM)}>
        <CachedImage
          className={styles.cover}
          url={cover}
          fade={false}
          onLoad={({ width, height }) => item.setCoverAspect(width / height)}
        />
        <Picture item={item} />
      </div>
      <button
        type="button"
        className={styles.tap}
        aria-label={item.pausedByUser ? "播放" : "暂停"}
        onClick={item.togglePlay}
      >
        {isActive && <StateMark item={item} />}
      </button>
      <div className={styles.about}>
        <DescriptionPanel
          post={post}
          onAuthor={() => openPersonPage(post.userId)}
          onExpand={() => onComments(false)}
        />
        <RightActionsBar item={item} onComments={() => onComments(false)} />
      </div>
      <div className={styles.bottom}>
        {player && <DramaVideoProgressBar player={player} onDragging={setSeeking} />}
        <button type="button" className={styles.write} onClick={() => onComments(true)}>
          发条友善的评论~
        </button>
      </div>
    </article>
  );
});

/** The video itself, from its first picture on; until then the cover shows through. */
const Picture = observer(({ item: { player } }: { item: VideoItemController }) => {
  // React renders this div without children, so it does not interfere with the video element put
  // in by hand.
  const place = useRef<HTMLDivElement>(null);
  // A layout effect runs after the ref is set and before the browser paints, so the element is in
  // place without a visible gap. Appending moves a node that already sits elsewhere in the
  // document, so the same element is used on, not copied.
  useLayoutEffect(() => {
    if (player) place.current!.append(player.video);
  }, [player]);
  return <div ref={place} className={styles.picture} data-shown={player?.hasPicture ?? false} />;
});

/**
 * The order of the cases decides: a failure shows even when the user has paused, and a pause by
 * the user hides the spinner of a loading player. A pause that did not come from the user gets no
 * icon.
 */
const StateMark = observer(({ item }: { item: VideoItemController }) => {
  const { player, pausedByUser } = item;
  if (player?.state === "failed") return <span className={styles.failed}>视频加载失败</span>;
  if (pausedByUser) return <Icon name="play" size={72} />;
  return player?.state === "stalled" || player?.state === "loading" ? (
    <span className={styles.waiting}>
      <Spinner size={32} />
    </span>
  ) : null;
});
