import { pickVideo, type VideoFrame } from "./pickVideo";

/** The list counts as at rest this long after its last scroll event. */
const REST_MS = 120;
/** The list counts as scrolled to its top within this many pixels of it. */
const TOP = 8;
/** Scroll steps of fewer pixels say too little about the direction. */
const JITTER = 6;
/** During a scroll, a video is chosen only below this speed, in pixels per millisecond. */
const WATCHABLE = 0.3;

/** Calls `play` with the id of the post whose video is to play, or with undefined to play none. */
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

  // Chooses a video at the start, and again when the size of the content changes.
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
