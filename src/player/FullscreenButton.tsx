import { type RefObject, useEffect, useEffectEvent, useState } from "react";
import enlarge from "./assets/enlarge.svg";
import shrink from "./assets/shrink.svg";
import styles from "./FullscreenButton.module.css";

/** What some phones have in place of the standard: their own player over the whole screen. */
type PhoneVideo = HTMLVideoElement & { webkitEnterFullscreen?: () => void };
type Orientation = ScreenOrientation & { lock?: (orientation: "landscape") => Promise<void> };

interface Props {
  /** What fills the screen: the video and all that lies over it. */
  box: RefObject<HTMLElement | null>;
  video: PhoneVideo;
  onChange?: (isFullscreen: boolean) => void;
}

export function FullscreenButton({ box, video, onChange }: Props) {
  const [isFullscreen, setFullscreen] = useState(false);

  const follow = useEffectEvent((isNow: boolean) => {
    if (isNow === isFullscreen) return;
    setFullscreen(isNow);
    onChange?.(isNow);
  });

  useEffect(() => {
    const listening = new AbortController();
    const { signal } = listening;
    const followBox = () => follow(document.fullscreenElement === box.current);
    document.addEventListener("fullscreenchange", followBox, { signal });
    video.addEventListener("webkitbeginfullscreen", () => follow(true), { signal });
    video.addEventListener("webkitendfullscreen", () => follow(false), { signal });
    return () => listening.abort();
  }, [box, video]);

  async function toggle() {
    try {
      if (isFullscreen) await document.exitFullscreen();
      else await fillScreen(box.current, video);
    } catch {
      // The browser refused: the video stays as it is.
    }
  }

  return (
    <button
      type="button"
      className={styles.button}
      aria-label={isFullscreen ? "退出全屏" : "全屏"}
      onClick={() => void toggle()}
    >
      <img src={isFullscreen ? shrink : enlarge} alt="" />
    </button>
  );
}

async function fillScreen(box: HTMLElement | null, video: PhoneVideo): Promise<void> {
  if (!box?.requestFullscreen) return video.webkitEnterFullscreen?.();
  await box.requestFullscreen();
  // Leaving fullscreen turns the screen back by itself.
  const orientation: Orientation = screen.orientation;
  if (video.videoWidth > video.videoHeight) await orientation.lock?.("landscape");
}
