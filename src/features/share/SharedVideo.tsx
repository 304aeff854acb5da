/*
 * Shows a shared film inside the share frame, with its cover as a backdrop behind the player. The
 * shape of the cover steers two things: how the player fits the film into the screen, and whether
 * the button for full screen is offered. Because useFullscreen works on the film element, the
 * button to leave is drawn inside that element, while the one to enter sits among the frame's
 * tools.
 */
import { type ReactNode, useRef } from "react";
import { PlainImage } from "../../media/PlainImage";
import { partOfScreen } from "../../media/ShownSize";
import { usePictureShape } from "../../media/usePictureShape";
import { MediaKitPlayerWidget } from "../../player/MediaKitPlayerWidget";
import { useFullscreen } from "../../player/useFullscreen";
import shrink from "../../player/assets/shrink.svg";
import type { Post } from "../../posts/Post";
import { useScreenSize } from "../../ui/useScreenSize";
import { fitInto } from "./fitInto";
import { ShareView } from "./ShareView";
import styles from "./SharedVideo.module.css";

/**
 * Width divided by height, so 0.5625.
 */
const UPRIGHT = 9 / 16;

interface Props {
  url: string;
  coverUrl: string;
  /** Undefined while the post is loading. */
  post: Post | undefined;
  avatar: ReactNode;
  onOpenApp: () => void;
}

export function SharedVideo({ url, coverUrl, post, avatar, onOpenApp }: Props) {
  const film = useRef<HTMLDivElement>(null);
  // The same toggle serves both buttons: it enters full screen from the tools and leaves it from
  // within the film.
  const { isFullscreen, toggle } = useFullscreen(film);
  // A shape above 1 is wider than high. A cover of 1600 by 900 gives about 1.78 and brings up the
  // button for full screen; an upright one of 900 by 1600 gives 0.5625 and doesn't.
  const { shape, onLoad } = usePictureShape(coverUrl, partOfScreen(1), UPRIGHT);
  // Matters only outside full screen, where fitInto weighs it against the shape. In full screen
  // the fit is contain, which shows the whole picture.
  const screen = useScreenSize();

  return (
    <ShareView
      kind="video"
      post={post}
      avatar={avatar}
      onOpenApp={onOpenApp}
      stage={
        <div ref={film} className={styles.film}>
          <PlainImage
            url={coverUrl}
            shown={partOfScreen(1)}
            className={styles.backdrop}
            fallback={null}
            onLoad={onLoad}
          />
          <MediaKitPlayerWidget
            url={url}
            posterUrl={coverUrl}
            fit={isFullscreen ? "contain" : fitInto(screen, shape)}
            loadingText="加载视频中..."
            autoPlay
            hideFullscreenButton
          />
          {isFullscreen && (
            <button type="button" className={styles.exit} aria-label="退出全屏" onClick={toggle}>
              <img src={shrink} alt="" />
            </button>
          )}
        </div>
      }
      tools={
        shape > 1 && (
          <button type="button" className={styles.enlarge} onClick={toggle}>
            查看全屏
          </button>
        )
      }
    />
  );
}
