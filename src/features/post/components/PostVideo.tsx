/*
 * Shows a post's video in place: the poster, the player's picture, a tap area that opens the video
 * feed, and controls for sound. `InlineVideo` owns the player and is told when the page is covered
 * and uncovered, so the view only reads its state. Until a player exists, just the poster and any
 * still picture are there.
 */
import { observer } from "mobx-react-lite";
import { usePageController, usePageEvents } from "../../../kernel/PageContext";
import { CachedImage } from "../../../media/CachedImage";
import { partOfScreen } from "../../../media/ShownSize";
import { VideoPicture } from "../../../player/VideoPicture";
import type { PostVisit } from "../../../posts/openPost";
import { posterOf } from "../../../posts/Post";
import { useVideoShape } from "../../../posts/useVideoShape";
import { Icon } from "../../../ui/Icon";
import { Spinner } from "../../../ui/Spinner";
import { formatDuration } from "../../../ui/format/formatDuration";
import { InlineVideo } from "../InlineVideo";
import styles from "./PostVideo.module.css";
import { SingleTapButton } from "./SingleTapButton";

export const PostVideo = observer(({ visit }: { visit: PostVisit }) => {
  const { post } = visit;
  const video = usePageController(() => new InlineVideo(visit));
  // The methods are passed without their object, which works because `InlineVideo` binds them.
  usePageEvents({ covered: video.cover, uncovered: video.uncover });
  const { player, still } = video;
  // Counts as muted without a player, matching the muted start of a new one.
  const isMuted = player?.isMuted ?? true;
  // The poster's `onLoad` feeds the shape hook, which sets the box's aspect ratio.
  const { shape, onLoad } = useVideoShape(post);

  return (
    <div className={styles.box} style={{ aspectRatio: shape }}>
      <CachedImage
        className={styles.cover}
        url={posterOf(post)}
        shown={partOfScreen(1)}
        fade={false}
        onLoad={onLoad}
      />
      <VideoPicture player={player} still={still} />
      {player && (
        <SingleTapButton
          className={styles.tap}
          aria-label="在视频流中观看"
          onTap={() => void video.openFeed()}
        >
          {player.state !== "playing" && (
            <span className={styles.badge} data-waiting={player.isWanted}>
              {player.isWanted ? <Spinner size={20} /> : <Icon name="play" size={28} />}
            </span>
          )}
        </SingleTapButton>
      )}
      {player?.hasPicture && (
        <>
          <button
            type="button"
            className={styles.sound}
            aria-label={isMuted ? "打开声音" : "静音"}
            onClick={video.toggleSound}
          >
            <Icon name={isMuted ? "muted" : "volume"} size={22} />
          </button>
          <span className={styles.remaining}>{formatDuration(video.remaining)}</span>
        </>
      )}
    </div>
  );
});
