import { type Image, loadImage } from "@napi-rs/canvas";
import { pictureSize } from "./pictureSize";
import type { Size } from "./svg";

/** A decoded pixel takes four bytes of memory, and even a tiny file can announce billions of pixels. */
const MOST_PIXELS = 40e6;

export async function openPicture(bytes: Uint8Array): Promise<Image> {
  checkSize(pictureSize(bytes));
  const image = await loadImage(bytes);
  // Checks again, as the size of an SVG is only certain once it is loaded.
  checkSize(image);
  return image;
}

function checkSize({ width, height }: Size): void {
  if (width * height > MOST_PIXELS) throw new Error(`Too large a picture: ${width} × ${height}`);
}
