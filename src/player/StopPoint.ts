import type { PlayerCore } from "./PlayerCore";

/** Where somebody stopped watching a video. */
export interface StopPoint {
  /** In seconds. */
  readonly position: number;
  /** The picture that the video showed there. */
  readonly picture: HTMLCanvasElement;
}

/** Where the player's video is now, or `former` if the video shows no new picture. */
export function stopPointOn(
  { hasPicture, video }: PlayerCore,
  former: StopPoint | undefined,
): StopPoint | undefined {
  const position = video.currentTime;
  if (!hasPicture || video.videoWidth === 0 || position === former?.position) return former;
  return { position, picture: drawPicture(video) };
}

/** Copies the picture that the video shows, no larger than the screen needs. */
function drawPicture(video: HTMLVideoElement): HTMLCanvasElement {
  const picture = document.createElement("canvas");
  picture.width = Math.min(video.videoWidth, innerWidth * devicePixelRatio);
  picture.height = (picture.width * video.videoHeight) / video.videoWidth;
  picture.getContext("2d")?.drawImage(video, 0, 0, picture.width, picture.height);
  return picture;
}
