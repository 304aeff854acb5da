import { type Image, loadImage } from "@napi-rs/canvas";
import { imageSize } from "image-size";

/** Decoded, a pixel takes four bytes, and a file of a few kilobytes can hold thousands of millions. */
const MOST_PIXELS = 40e6;

/** Decodes somebody's picture, unless its head says that it is too large. */
export async function openPicture(bytes: Uint8Array): Promise<Image> {
  const { width, height } = imageSize(bytes);
  if (width * height > MOST_PIXELS) throw new Error(`Too large a picture: ${width} × ${height}`);
  return loadImage(bytes);
}
