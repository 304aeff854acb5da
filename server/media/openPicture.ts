import { type Image, loadImage } from "@napi-rs/canvas";
import { pictureSize } from "./pictureSize";
import type { Size } from "./svg";

/** Decoded, a pixel takes four bytes, and a file of a few kilobytes can hold thousands of millions. */
const MOST_PIXELS = 40e6;

/** Decodes somebody's picture, unless its head says that it is too large. */
export async function openPicture(bytes: Uint8Array): Promise<Image> {
  checkSize(pictureSize(bytes));
  const image = await loadImage(bytes);
  // The size of a drawing is only certain once it is read, which takes no room yet.
  checkSize(image);
  return image;
}

function checkSize({ width, height }: Size): void {
  if (width * height > MOST_PIXELS) throw new Error(`Too large a picture: ${width} × ${height}`);
}
