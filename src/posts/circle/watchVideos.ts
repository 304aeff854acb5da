import { pickVideo, type VideoFrame } from "./pickVideo";

/** A list that moves on for so long without a scroll event stands still. */
const REST_MS = 120;
/** So near to the top, in pixels, a list is there. */
const TOP = 8;
/** Less in one step says nothing about where a finger wants to go. */
const JITTER = 6;
/** In pixels per millisecond. What goes by faster can't be watched, and loading it would hold up the scroll. */
const WATCHABLE = 0.3;

/**
 * Looks for the video to play whenever a list moves or changes: `data-video` names the post of each.
 * Returns what ends it.
 */
export function watchVideos(
  list: HTMLElement,
  playing: () => string | undefined,
  play: (postId: string | undefined) => void,
): () => void {
  const ending = new AbortController();
  let rest: ReturnType<typeof setTimeout> | undefined;
  let isUntouched = true;
  let last = { top: list.scrollTop, time: performance.now() };

  function look(direction: number) {
    play(
      pickVideo(framesIn(list), {
        height: list.clientHeight,
        isAtTop: list.scrollTop <= TOP,
        isUntouched,
        direction,
        playing: playing(),
      }),
    );
  }

  function lookAtRest() {
    rest = undefined;
    look(0);
  }

  function follow() {
    isUntouched = false;
    const now = { top: list.scrollTop, time: performance.now() };
    const way = now.top - last.top;
    const speed = Math.abs(way) / (now.time - last.time);
    last = now;
    clearTimeout(rest);
    rest = setTimeout(lookAtRest, REST_MS);
    if (Math.abs(way) >= JITTER && speed < WATCHABLE) look(way);
  }

  // Pictures that arrive move what lies below them.
  const sizes = new ResizeObserver(() => (rest ??= setTimeout(lookAtRest, REST_MS)));
  sizes.observe(list.firstElementChild!);
  list.addEventListener("scroll", follow, { signal: ending.signal, passive: true });
  return () => {
    ending.abort();
    sizes.disconnect();
    clearTimeout(rest);
  };
}

function framesIn(list: HTMLElement): VideoFrame[] {
  const edge = list.getBoundingClientRect().top;
  return [...list.querySelectorAll<HTMLElement>("[data-video]")].map((video) => {
    const { top, height } = video.getBoundingClientRect();
    return { postId: video.dataset.video!, top: top - edge, height };
  });
}
