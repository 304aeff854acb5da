/*
 * Draws one page of the video feed: the picture in its box, the bands around it, and the texts and
 * buttons above them. The video's shape and the screen's size give the box, and the other parts
 * take their places from it. The feed's mode decides whether the picture shrinks into a preview
 * above the comments or leaves its player to fullscreen. Taps on comments, the description or the
 * fullscreen button go out through `showComments` and `showFullscreen`, and the new mode comes
 * back through the feed.
 */
import { observer } from "mobx-react-lite";
import { type CSSProperties, type ReactNode, useState } from "react";
import { CachedImage } from "../../media/CachedImage";
import { partOfScreen } from "../../media/ShownSize";
import { usePictureShape } from "../../media/usePictureShape";
import { pages } from "../../kernel/PageStack";
import { coverSize } from "../../posts/card/shownSizes";
import { openPersonPage } from "../../posts/people/openPersonPage";
import { UnmuteButton } from "../../player/UnmuteButton";
import { coverOf, posterOf } from "../../posts/Post";
import { DescriptionPanel } from "./components/DescriptionPanel";
import { VideoProgressBar } from "./components/VideoProgressBar";
import { RightActionsBar } from "./components/RightActionsBar";
import { TapArea } from "./components/TapArea";
import { VideoPicture } from "../../player/VideoPicture";
import type { VideoFeedController } from "./VideoFeedController";
import { showComments, showFullscreen } from "./showOver";
import { useScreenSize } from "../../ui/useScreenSize";
import type { VideoItemController } from "./VideoItemController";
import { type Box, intoPreview, isUpright, isWide, videoBox } from "./videoLayout";
import styles from "./VideoItem.module.css";

/**
 * The shape assumed, as width divided by height, while no picture has told a better one.
 */
const UPRIGHT = 9 / 16;
/** The height of the comment bar at the bottom, in pixels, without the safe area. */
const BOTTOM = 56;
/** The lowest place of the fullscreen button, in pixels from the bottom of the screen to its upper edge. */
const LOWEST = BOTTOM + 72;

const NOTHING = <></>;

interface Props {
  feed: VideoFeedController;
  item: VideoItemController;
}

export const VideoItem = observer(({ feed, item }: Props) => {
  // Being private closes every way to the comments from here: the description doesn't expand, and
  // the actions bar and the writing button aren't rendered.
  const { post, player, isPrivate } = item;
  const cover = posterOf(post);
  // Until the cover has loaded, uses the shape of the card's small picture, which is often in the cache
  // already. A drama's card has a picture of its own, in another shape.
  const card = usePictureShape(coverOf(post), coverSize(), UPRIGHT);
  const isOnCard = cover === coverOf(post);
  const usual = isOnCard ? card.shape : UPRIGHT;
  const { shape, onLoad } = usePictureShape(cover, partOfScreen(1), usual);
  // The item's own aspect wins as soon as it isn't zero or undefined. Before that come the cover's
  // shape, the card's shape if it shows the same picture, and at last 9 / 16.
  const aspect = item.aspect || shape;
  const screen = useScreenSize();
  // An item that isn't the current one gets "watching" here, whatever the feed's mode is.
  const mode = feed.modeOf(item);
  const isCommenting = mode === "commenting";
  // Used twice, for the cover inside the box and for the bands around it. The card's small picture
  // fills in until the cover has loaded.
  const picture = {
    url: cover,
    shown: partOfScreen(1),
    errorView: NOTHING,
    placeholder: (
      <CachedImage
        url={coverOf(post)}
        shown={coverSize()}
        className={isOnCard ? undefined : styles.backdrop}
        fade={false}
        errorView={NOTHING}
      />
    ),
  };
  const [isSeeking, setSeeking] = useState(false);
  // The fullscreen button hangs 16 pixels below this box, but not lower than `LOWEST` allows. On a
  // screen 800 high, a box ending at 600 puts it at 616, while one ending at 700 gives 716, which
  // is cut to 672.
  const box = videoBox(aspect, screen, BOTTOM);
  const { isFromAuthor = false, post: opened } = feed.visit;
  // For a video by the opened post's author, going back leads to the page the visit came from,
  // instead of opening that person's page a second time. Videos by others in the same feed still
  // open their author's page.
  const isBackToAuthor = isFromAuthor && post.author.id === opened.author.id;

  return (
    <article
      className={styles.item}
      aria-label={post.title}
      data-busy={isSeeking || isCommenting}
      tabIndex={-1}
    >
      <Stage feed={feed} isSmall={isCommenting} box={box}>
        <div className={styles.box} style={box}>
          <CachedImage {...picture} className={styles.cover} fade={false} onLoad={onLoad} />
          {mode !== "fullscreen" && <VideoPicture player={player} still={item.left?.picture} />}
        </div>
        {!isUpright(aspect) && (
          <div className={styles.bands} style={edgesOf(box)}>
            <CachedImage {...picture} className={styles.backdrop} />
          </div>
        )}
      </Stage>
      <TapArea item={item} middle={box.top + box.height / 2} />
      <div className={styles.sound}>{player && <UnmuteButton player={player} />}</div>
      {isWide(aspect) && !isCommenting && (
        <button
          type="button"
          className={styles.fullscreen}
          style={{ top: Math.min(box.top + box.height + 16, screen.height - LOWEST) }}
          onClick={() => void showFullscreen(feed)}
        >
          查看全屏
        </button>
      )}
      <div className={styles.about}>
        <DescriptionPanel
          post={post}
          isPrivate={isPrivate}
          onAuthor={() => (isBackToAuthor ? void pages.back() : openPersonPage(post.author))}
          onExpand={isPrivate ? undefined : () => void showComments(feed, item, "work")}
        />
        {!isPrivate && (
          <RightActionsBar
            item={item}
            onComments={() => void showComments(feed, item, "comments")}
          />
        )}
      </div>
      <div className={styles.bottom}>
        {player && <VideoProgressBar player={player} onDragging={setSeeking} />}
        {!isPrivate && (
          <button
            type="button"
            className={styles.write}
            onClick={() => void showComments(feed, item, "input")}
          >
            发条友善的评论~
          </button>
        )}
      </div>
    </article>
  );
});

interface StageProps {
  feed: VideoFeedController;
  isSmall: boolean;
  box: Box;
  children: ReactNode;
}

/** A view of its own, so that dragging the comments doesn't render the whole item again with each move. */
const Stage = observer(({ feed, isSmall, box, children }: StageProps) => {
  const screen = useScreenSize();
  // `commentsDrag` is read only by the small stage, so the stages of other videos don't render
  // again while a finger moves.
  const drag = isSmall ? feed.commentsDrag : 0;
  // During a drag the preview has to follow the finger at once, so transitions are off. At 0,
  // which `setMode` also restores, the stylesheet's own transition applies again.
  const style: CSSProperties = {
    transform: isSmall ? intoPreview(box, screen, BOTTOM, drag) : "none",
    ...(drag > 0 && { transition: "none" }),
  };
  return (
    <div className={styles.stage} style={style}>
      {children}
    </div>
  );
});

/**
 * Tells the stylesheet where the picture begins and ends, along the axis that has free space. A
 * box with left 100 and width 200 gives "to right", 100px and 300px; one with left 0, top 150 and
 * height 400 gives "to bottom", 150px and 550px. The cast is needed because `CSSProperties`
 * doesn't know custom properties.
 */
function edgesOf({ left, top, width, height }: Box): CSSProperties {
  const [way, from, length] = left > 0 ? ["to right", left, width] : ["to bottom", top, height];
  return { "--way": way, "--from": `${from}px`, "--to": `${from + length}px` } as CSSProperties;
}
