import { loadImage } from "./loadImage";

const QUALITY = 0.85;

/** Makes a picture small enough to lie within a square of this side. One that does is left alone, and so is one that moves. */
export async function limitImageSize(picked: File, side: number): Promise<File> {
  if (picked.type === "image/gif") return picked;
  const image = await loadImage(picked).catch(() => {
    throw new Error("这张图片打不开");
  });
  const scale = side / Math.max(image.naturalWidth, image.naturalHeight);
  if (scale >= 1) return picked;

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
