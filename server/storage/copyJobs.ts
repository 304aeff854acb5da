import { createCanvas } from "@napi-rs/canvas";
import { openPicture } from "../media/openPicture";
import { stillShape } from "../media/stillShape";

const COPY_QUALITY = 84;
/** The longest side that the WebP format allows, in pixels. */
const LONGEST_WEBP = 16_383;

export const JOBS = {
  shape: (picture: Uint8Array): number | undefined => stillShape(Buffer.from(picture)),

  /** Scales a picture down to this width, as WebP. Gives nothing if the picture isn't wider. */
  async narrow(job: { picture: Uint8Array; width: number }): Promise<Uint8Array | undefined> {
    const { picture, width } = job;
    const image = await openPicture(picture).catch(() => undefined);
    if (!image || image.width <= width) return undefined;
    const height = Math.max(Math.round((image.height * width) / image.width), 1);
    if (height > LONGEST_WEBP) return undefined;
    const canvas = createCanvas(width, height);
    const context = canvas.getContext("2d");
    context.imageSmoothingQuality = "high";
    context.drawImage(image, 0, 0, canvas.width, canvas.height);
    return canvas.encode("webp", COPY_QUALITY);
  },
};
