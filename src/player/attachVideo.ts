import type { Scope } from "../kernel/Scope";

const PLAYLIST = /\.m3u8\b/i;
const PLAYLIST_TYPE = "application/vnd.apple.mpegurl";
/** In seconds, as much as is loaded ahead of the picture. */
const BUFFER = 6;

export function isPlaylist(url: string): boolean {
  return PLAYLIST.test(url);
}

/** Gives the element its video until `source` ends. Failures that the element can't know go to `onFailure`. */
export function attachVideo(
  video: HTMLVideoElement,
  url: string,
  source: Scope,
  onFailure: () => void,
): void {
  if (isPlaylist(url) && !video.canPlayType(PLAYLIST_TYPE)) {
    attachPlaylist(video, url, source, onFailure).catch(() => source.ended || onFailure());
  } else {
    video.src = url;
  }
}

/** For browsers that play no stream by themselves. */
async function attachPlaylist(
  video: HTMLVideoElement,
  url: string,
  source: Scope,
  onFailure: () => void,
): Promise<void> {
  const { default: Hls } = await import("hls.js/light");
  if (source.ended) return;
  // As browsers do that play streams: they begin with the smallest quality.
  const hls = new Hls({ startLevel: 0, maxBufferLength: BUFFER, maxMaxBufferLength: BUFFER });
  source.add(() => hls.destroy());
  hls.on(Hls.Events.ERROR, (_, { fatal }) => fatal && onFailure());
  hls.loadSource(url);
  hls.attachMedia(video);
}
