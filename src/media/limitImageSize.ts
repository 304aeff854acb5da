import { loadImage } from "./loadImage";

const QUALITY = 0.85;
/** Browsers can't draw much larger ones. */
const LARGEST_SIDE = 4096;

/**
 * Makes a picture small enough to lie within a square of this side, and compresses one of more than
 * `maxBytes`. Others are left alone, and so is one that moves.
 */
export async function limitImageSize(
  picked: File,
  side = LARGEST_SIDE,
  maxBytes = Infinity,
): Promise<File> {
  const image = await open(picked).catch(() => {
    throw new Error("这张图片打不开");
  });
  if (picked.type === "image/gif") return picked;

  const scale = Math.min(side / Math.max(image.naturalWidth, image.naturalHeight), 1);
  if (scale === 1 && picked.size <= maxBytes) return picked;

  const canvas = new OffscreenCanvas(
    Math.round(image.naturalWidth * scale),
    Math.round(image.naturalHeight * scale),
  );
  const context = canvas.getContext("2d")!;
  context.imageSmoothingQuality = "high";
  context.drawImage(image, 0, 0, canvas.width, canvas.height);
  const content = await canvas.convertToBlob({ type: picked.type, quality: QUALITY });
  return new File([content], picked.name, { type: content.type });
}

/** An element shows a picture whose end is missing, and leaves the rest of it grey. A bitmap is whole or fails. */
async function open(picture: File): Promise<HTMLImageElement> {
  (await createImageBitmap(picture)).close();
  return loadImage(picture);
}
