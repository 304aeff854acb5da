/*
 * Makes a cover from a video's first frame, or returns nothing if that fails or takes over ten
 * seconds.
 */
import { frameAt, openVideo } from "./videoFrames";

const PATIENCE_MS = 10_000;

export async function firstFrame(source: Blob | string): Promise<File | undefined> {
  const video = document.createElement("video");
  const url = typeof source === "string" ? source : URL.createObjectURL(source);
  // May reject after the race is won, which then changes nothing.
  const tooLate = new Promise<never>((_, reject) => setTimeout(reject, PATIENCE_MS));
  try {
    const opened = openVideo(video, url).then(() => frameAt(video, 0));
    const picture = await Promise.race([opened, tooLate]);
    return new File([picture], "cover.jpg", { type: picture.type });
  } catch {
    return undefined;
  } finally {
    video.removeAttribute("src");
    // Revokes only an address made here, not one the caller gave.
    if (url !== source) URL.revokeObjectURL(url);
  }
}
