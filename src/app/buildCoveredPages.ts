/*
 * Waits until the page in view has stopped loading, or for about 10 seconds, and then has the
 * covered pages built.
 */
import { now } from "../kernel/clock";
import { pages } from "../kernel/PageStack";
import { pause } from "../kernel/pause";

const LOOK_EVERY_MS = 500;
const PATIENCE_MS = 10_000;

export async function buildCoveredPages(): Promise<void> {
  const end = now() + PATIENCE_MS;
  do await pause(LOOK_EVERY_MS);
  while (isLoading() && now() < end);
  pages.buildCovered();
}

function isLoading(): boolean {
  // Lazy pictures don't count, since those far below may not load until someone scrolls there.
  const { images } = document;
  const videos = [...document.querySelectorAll("video")];
  return (
    document.querySelector("[role=progressbar]") !== null ||
    [...images].some(({ complete, loading }) => !complete && loading !== "lazy") ||
    videos.some(({ readyState }) => readyState < HTMLMediaElement.HAVE_FUTURE_DATA)
  );
}
