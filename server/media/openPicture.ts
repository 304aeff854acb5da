import { type Image, loadImage } from "@napi-rs/canvas";
import { pictureSize } from "./pictureSize";
import type { Size } from "./svg";

/** A decoded pixel takes four bytes of memory, and a file of a few kilobytes can hold billions of pixels. */
const MOST_PIXELS = 40e6;

/** Decodes somebody's picture, unless its header says that it is too large. */
export async function openPicture(bytes: Uint8Array): Promise<Image> {
  checkSize(pictureSize(bytes));
  const image = await loadImage(bytes);
  // The size of an SVG is only certain once it is loaded, which takes no memory for pixels yet.
  checkSize(image);
  return image;
}

function checkSize({ width, height }: Size): void {
  if (width * height > MOST_PIXELS) throw new Error(`Too large a picture: ${width} × ${height}`);
}
