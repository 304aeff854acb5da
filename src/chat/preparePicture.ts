import { limitImageSize } from "../media/limitImageSize";
import { madeSmaller } from "../posts/publish/pickMedia";
import { unreadable } from "./DmRepositoryException";

/** Draws a picture anew, of a size that is soon sent, since its file may also tell where it was taken. */
export async function preparePicture(picture: File): Promise<File> {
  const smaller = await madeSmaller(picture).catch(() => {
    throw unreadable();
  });
  // A JPEG has been drawn anew by now.
  return picture.type === "image/jpeg" ? smaller : limitImageSize(smaller, undefined, 0);
}
