import { buffer } from "node:stream/consumers";
import { createCanvas } from "@napi-rs/canvas";
import { openPicture } from "../media/openPicture";
import type { ObjectStorage } from "./ObjectStorage";

/** Others can't be drawn here, or move. */
const DRAWABLE = /^image\/(jpeg|png|webp)$/;
const QUALITY = 84;

/** A copy of the picture with this width; none if it isn't wider. */
export async function narrowed(storage: ObjectStorage, key: string, width: number) {
  if (!DRAWABLE.test(storage.get(key).type)) return undefined;
  const picture = await buffer(storage.read(key))
    .then(openPicture)
    .catch(() => undefined);
  if (!picture || picture.width <= width) return undefined;
  const canvas = createCanvas(width, Math.round((picture.height * width) / picture.width));
  const context = canvas.getContext("2d");
  context.imageSmoothingQuality = "high";
  context.drawImage(picture, 0, 0, canvas.width, canvas.height);
  return canvas.encode("webp", QUALITY);
}
