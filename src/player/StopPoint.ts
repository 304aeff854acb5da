/*
 * Pairs the time at which a player's video stands with a canvas drawn from its current frame.
 */
import type { PlayerCore } from "./PlayerCore";

export interface StopPoint {
  /** In seconds. */
  readonly position: number;
  readonly picture: HTMLCanvasElement;
}

export function stopPointOn(
  { hasPicture, video }: PlayerCore,
  former: StopPoint | undefined,
): StopPoint | undefined {
  const position = video.currentTime;
  // Handing back `former` itself avoids drawing another canvas while the position stays the same.
  if (!hasPicture || video.videoWidth === 0 || position === former?.position) return former;
  return { position, picture: drawPicture(video) };
}

function drawPicture(video: HTMLVideoElement): HTMLCanvasElement {
  const picture = document.createElement("canvas");
  // A video of 1920 by 1080 in a window 400 wide with a pixel ratio of 3 is drawn at 1200 by 675.
  picture.width = Math.min(video.videoWidth, innerWidth * devicePixelRatio);
  picture.height = (picture.width * video.videoHeight) / video.videoWidth;
  picture.getContext("2d")?.drawImage(video, 0, 0, picture.width, picture.height);
  return picture;
}
