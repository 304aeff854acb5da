import type { ImageLimits } from "./limitImageSize";
import { factsOf } from "./pictureNotes";

const QUALITY = 0.85;
/** Others are made by cameras, and not every browser shows them. */
const WRITABLE = /^image\/(png|webp)$/;

async function limit({ picture, side, maxBytes }: ImageLimits): Promise<Blob> {
  // Unlike an element, it fails for a picture whose end is missing.
  const image = await createImageBitmap(picture);
  const scale = Math.min(side / Math.max(image.width, image.height), 1);
  const isFitting = scale === 1 && picture.size <= maxBytes;
  const { isMoving, plain } = factsOf(new Uint8Array(await picture.arrayBuffer()));
  if (plain && (isFitting || isMoving)) return new Blob(plain, picture);

  const canvas = new OffscreenCanvas(
    Math.round(image.width * scale),
    Math.round(image.height * scale),
  );
  const context = canvas.getContext("2d")!;
  context.imageSmoothingQuality = "high";
  context.drawImage(image, 0, 0, canvas.width, canvas.height);
  image.close();
  const type = WRITABLE.test(picture.type) ? picture.type : "image/jpeg";
  return canvas.convertToBlob({ type, quality: QUALITY });
}

addEventListener("message", ({ data }: MessageEvent<ImageLimits>) => {
  void limit(data)
    .catch(() => undefined)
    .then((made) => postMessage(made));
});
