import { type RefObject, useEffect, useState } from "react";

/** Some phones lack the standard function, but can show a video in their own fullscreen player. */
type PhoneVideo = HTMLVideoElement & { webkitEnterFullscreen?: () => void };
type Orientation = ScreenOrientation & { lock?: (orientation: "landscape") => Promise<void> };

export function useFullscreen(box: RefObject<HTMLElement | null>) {
  const [isFullscreen, setFullscreen] = useState(false);

  useEffect(() => {
    const listening = new AbortController();
    const { signal } = listening;
    const video = videoIn(box.current);
    const follow = () => setFullscreen(document.fullscreenElement === box.current);
    document.addEventListener("fullscreenchange", follow, { signal });
    video?.addEventListener("webkitbeginfullscreen", () => setFullscreen(true), { signal });
    video?.addEventListener("webkitendfullscreen", () => setFullscreen(false), { signal });
    return () => listening.abort();
  }, [box]);

  async function toggle() {
    try {
      if (isFullscreen) await document.exitFullscreen();
      else await fillScreen(box.current);
    } catch {
      // The browser refused fullscreen, or to turn the screen.
    }
  }

  return { isFullscreen, toggle: () => void toggle() };
}

const videoIn = (box: HTMLElement | null) => box?.querySelector<PhoneVideo>("video");

async function fillScreen(box: HTMLElement | null): Promise<void> {
  const video = videoIn(box);
  if (!box?.requestFullscreen) return video?.webkitEnterFullscreen?.();
  await box.requestFullscreen();
  // The orientation lock ends by itself with fullscreen.
  const orientation: Orientation = screen.orientation;
  if (video && video.videoWidth > video.videoHeight) await orientation.lock?.("landscape");
}
