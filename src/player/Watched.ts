import type { PlayerCore } from "./PlayerCore";

/** How far somebody watched a video. */
export interface Watched {
  /** In seconds. */
  readonly position: number;
  /** What it showed there. */
  readonly picture: HTMLCanvasElement;
}

/** How far the player's video was watched by now. `former` holds as long as there is nothing new to look at. */
export function watchedOn(
  { hasPicture, video }: PlayerCore,
  former: Watched | undefined,
): Watched | undefined {
  const position = video.currentTime;
  if (!hasPicture || video.videoWidth === 0 || position === former?.position) return former;
  return { position, picture: drawPicture(video) };
}

/** What the video shows, no larger than the screen needs. */
function drawPicture(video: HTMLVideoElement): HTMLCanvasElement {
  const picture = document.createElement("canvas");
  picture.width = Math.min(video.videoWidth, innerWidth * devicePixelRatio);
  picture.height = (picture.width * video.videoHeight) / video.videoWidth;
  picture.getContext("2d")?.drawImage(video, 0, 0, picture.width, picture.height);
  return picture;
}
