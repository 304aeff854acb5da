import { limitImageSize } from "../media/limitImageSize";

/**
 * Draws a picture anew, since its file may tell where it was taken. A JPEG has been when it was picked, and
 * one that this browser can't draw goes as it is.
 */
export async function withoutMetadata(picture: File): Promise<File> {
  if (picture.type === "image/jpeg") return picture;
  return limitImageSize(picture, undefined, 0).catch(() => picture);
}
