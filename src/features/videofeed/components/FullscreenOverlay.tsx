/*
 * Shows the feed's current video across the whole screen in landscape, with controls laid over it.
 * FullscreenController holds the state of the controls, while playback state comes from the item,
 * so the view follows when the feed moves to another video. The page closes by the back button, by
 * the end of browser fullscreen or when no item is left; in each case it is removed from the page
 * stack, and the effect's cleanup then leaves fullscreen.
 */
import { observer } from "mobx-react-lite";
import { useEffect, useRef } from "react";
import { usePage, usePageController } from "../../../kernel/PageContext";
import { pages } from "../../../kernel/PageStack";
import { HeartIcon } from "../../../posts/marks/HeartIcon";
import { StarIcon } from "../../../posts/marks/StarIcon";
import type { PostOnShow } from "../../../posts/PostOnShow";
import { Icon } from "../../../ui/Icon";
import { formatCount } from "../../../ui/format/formatCount";
import { formatClock } from "../formatClock";
import { FullscreenController } from "../FullscreenController";
import { useScreenSize } from "../../../ui/useScreenSize";
import type { VideoFeedController } from "../VideoFeedController";
import type { VideoItemController } from "../VideoItemController";
import styles from "./FullscreenOverlay.module.css";
import { VideoProgressBar } from "./VideoProgressBar";
import { LevelPanel } from "./LevelPanel";
import { VideoPicture } from "../../../player/VideoPicture";

/**
 * Marks lock as optional, since not every browser offers it, so calls must use the optional form.
 */
type Orientation = ScreenOrientation & { lock?: (orientation: "landscape") => Promise<void> };

/** If the screen stays upright, the whole view is rotated. */
export const FullscreenOverlay = observer(({ feed }: { feed: VideoFeedController }) => {
  const page = usePage();
  const controls = usePageController(() => new FullscreenController(feed));
  const { current: item } = feed;
  // In an upright window of 400 by 800, the box is made 800 wide and 400 high, turned by 90
  // degrees and moved 400 pixels to the right. Turned about its top left corner, it covers the
  // window exactly.
  const { width, height } = useScreenSize();
  // Brightness dims the picture with a layer on top: 1 gives an opacity of 0, 0.4 gives 0.51 and 0
  // gives 0.85, so the video stays faintly visible at the lowest level.
  const { areControlsShown, isLocked, brightness } = controls;
  // The lock hides the controls but not its own button, which depends on areControlsShown alone.
  // Otherwise there would be no way to unlock.
  const isOpen = areControlsShown && !isLocked;
  useFullscreen(() => pages.remove(page));
  // For guests, the last free video is followed by a page that asks for a login.
  useEffect(() => (item ? undefined : pages.remove(page)), [page, item]);

  return (
    <div className={styles.screen}>
      <div
        className={styles.box}
        style={
          height > width
            ? { width: height, height: width, transform: `translateX(${width}px) rotate(90deg)` }
            : { width, height }
        }
      >
        <VideoPicture player={item?.player} fit="contain" />
        <div className={styles.dimmer} style={{ opacity: 0.85 * (1 - brightness) }} />
        <button type="button" className={styles.tap} aria-label="控制栏" onClick={controls.tap} />
        {isOpen && item && (
          <Controls controls={controls} item={item} onBack={() => pages.remove(page)} />
        )}
        {areControlsShown && (
          <button
            type="button"
            className={styles.lock}
            aria-label={isLocked ? "解锁" : "锁定"}
            aria-pressed={isLocked}
            onClick={controls.toggleLock}
          >
            <Icon name={isLocked ? "lock" : "unlock"} size={20} />
          </button>
        )}
      </div>
    </div>
  );
});

interface ControlsProps {
  controls: FullscreenController;
  item: VideoItemController;
  onBack: () => void;
}

/**
 * Draws nothing until the item has a player, since the clocks and the progress bar read from it.
 */
const Controls = observer(({ controls, item, onBack }: ControlsProps) => {
  // One value names the open panel, so brightness and volume can't both be open.
  const { level } = controls;
  const { post, player, isPaused } = item;
  if (!player) return null;
  return (
    <>
      <header className={styles.top}>
        <button type="button" aria-label="退出全屏" onClick={onBack}>
          <Icon name="back" />
        </button>
        <h1>{post.title}</h1>
      </header>
      <button
        type="button"
        className={styles.play}
        aria-label={isPaused ? "播放" : "暂停"}
        onClick={controls.togglePlay}
      >
        <Icon name={isPaused ? "play" : "pause"} size={34} />
      </button>
      <div className={styles.levels} data-side="left">
        <button
          type="button"
          aria-label="亮度"
          aria-expanded={level === "brightness"}
          onClick={() => controls.toggleLevel("brightness")}
        >
          <Icon name="brightness" size={20} />
        </button>
        {level === "brightness" && (
          <LevelPanel
            label="亮度"
            icon="brightness"
            value={controls.brightness}
            onChange={(value) => controls.setLevel("brightness", value)}
          />
        )}
      </div>
      <div className={styles.levels} data-side="right">
        {level === "volume" && (
          <LevelPanel
            label="音量"
            icon={controls.volume > 0 ? "volume" : "muted"}
            value={controls.volume}
            onChange={(value) => controls.setLevel("volume", value)}
            onIcon={controls.toggleMute}
          />
        )}
        <button
          type="button"
          aria-label="音量"
          aria-expanded={level === "volume"}
          onClick={() => controls.toggleLevel("volume")}
        >
          <Icon name={controls.volume > 0 ? "volume" : "muted"} size={20} />
        </button>
      </div>
      <footer className={styles.bottom}>
        <div className={styles.progress}>
          <time>{formatClock(player.position)}</time>
          <VideoProgressBar player={player} onDragging={controls.hold} />
          <time>{formatClock(player.duration)}</time>
        </div>
        {!item.isPrivate && <Marks shown={item.shown} />}
      </footer>
    </>
  );
});

/**
 * Works on the same PostOnShow as the item's other views, so a like given here shows there too.
 * Controls leaves these buttons out for private posts.
 */
const Marks = observer(({ shown }: { shown: PostOnShow }) => (
  <div className={styles.marks}>
    <button
      type="button"
      data-kind="like"
      aria-pressed={shown.isLiked}
      onClick={() => void shown.toggleLike()}
    >
      <HeartIcon isFilled={shown.isLiked} size={20} />
      {formatCount(shown.likeCount)}
    </button>
    <button
      type="button"
      data-kind="keep"
      aria-pressed={shown.isFavorited}
      onClick={() => void shown.toggleFavorite()}
    >
      <StarIcon isFilled={shown.isFavorited} size={20} />
      {formatCount(shown.favoriteCount)}
    </button>
  </div>
));

/**
 * Fills the whole screen until the view closes, if the browser allows that. Calls `leave` if fullscreen ends
 * earlier, as by the Escape key.
 */
function useFullscreen(leave: () => void): void {
  // Keeps the function from the first render, as nothing updates the ref later. The function
  // passed in must therefore stay valid for as long as the view is mounted.
  const left = useRef(leave);
  useEffect(() => {
    // Tells a closing view from a fullscreen that ended by itself, for the listener and for a
    // request that is still pending.
    let isOver = false;
    // The event fires on entering as well as on leaving, so this acts only when no element is
    // fullscreen any more.
    const follow = () => !document.fullscreenElement && !isOver && left.current();
    // The view may close before the request settles. In that case the cleanup has already run, and
    // fullscreen has to be left here. If the browser refuses, no listener is added and the overlay
    // simply stays within the page.
    void fillScreen().then((isFilled) => {
      if (isOver) void leaveFullscreen();
      else if (isFilled) document.addEventListener("fullscreenchange", follow);
    });
    return () => {
      // Set before anything else, so that leaving fullscreen here doesn't call leave for a page
      // that is already going.
      isOver = true;
      document.removeEventListener("fullscreenchange", follow);
      void leaveFullscreen();
    };
  }, []);
}

/**
 * Resolves to false if fullscreen is refused. A rejected or absent orientation lock still gives
 * true, since the view can rotate itself.
 */
async function fillScreen(): Promise<boolean> {
  try {
    await document.documentElement.requestFullscreen();
    // The lock is asked for after fullscreen has begun, because browsers commonly require that.
    await (screen.orientation as Orientation).lock?.("landscape").catch(() => {});
    return true;
  } catch {
    return false;
  }
}

async function leaveFullscreen(): Promise<void> {
  // Does nothing when no element is fullscreen, as exitFullscreen would reject then. This also
  // makes repeated calls harmless.
  if (document.fullscreenElement) await document.exitFullscreen().catch(() => {});
}
