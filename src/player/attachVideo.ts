/*
 * Gives a video element its source. Files, and playlists that the browser can play itself, are set
 * as the address; other playlists go through hls.js, which is loaded on demand and destroyed when
 * `source` ends.
 */
import type { Scope } from "../kernel/Scope";

/**
 * The `\b` lets a query follow: `a.m3u8?x=1` matches, `a.m3u8x` doesn't.
 */
const PLAYLIST = /\.m3u8\b/i;
const PLAYLIST_TYPE = "application/vnd.apple.mpegurl";
/** In seconds. */
const BUFFER = 6;

export function isPlaylist(url: string): boolean {
  return PLAYLIST.test(url);
}

export function attachVideo(
  video: HTMLVideoElement,
  url: string,
  source: Scope,
  onFailure: () => void,
): void {
  if (isPlaylist(url) && !video.canPlayType(PLAYLIST_TYPE)) {
    attachPlaylist(video, url, source, onFailure).catch(() => source.ended || onFailure());
  } else {
    // Failures here don't reach `onFailure`; they show as the element's own `error` event.
    video.src = url;
  }
}

async function attachPlaylist(
  video: HTMLVideoElement,
  url: string,
  source: Scope,
  onFailure: () => void,
): Promise<void> {
  const { default: Hls } = await import("hls.js/light");
  // The scope may have ended during the import, and the element may serve another video by now.
  if (source.ended) return;
  // Begins with the smallest quality, which `StreamWarmup` may have loaded already.
  const hls = new Hls({ startLevel: 0, maxBufferLength: BUFFER, maxMaxBufferLength: BUFFER });
  source.add(() => hls.destroy());
  hls.on(Hls.Events.ERROR, (_, { fatal }) => fatal && onFailure());
  hls.loadSource(url);
  hls.attachMedia(video);
}
