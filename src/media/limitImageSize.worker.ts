import type { ImageLimits } from "./limitImageSize";
import { factsOf } from "./pictureMetadata";
import { sizeToSend } from "./sizeToSend";
import { textOf } from "./textOf";

const QUALITY = 0.85;
/** Types that a picture may keep when it is drawn again. All others become a JPEG. */
const WRITABLE = /^image\/(png|webp)$/;

async function limit(picture: File, { longestSide, maxBytes = Infinity }: ImageLimits) {
  const image = await open(picture);
  const { width, height } = sizeToSend(image, longestSide);
  const isFitting = width === image.width && height === image.height && picture.size <= maxBytes;
  const { isMoving, plain } = factsOf(new Uint8Array(await picture.arrayBuffer()));
  // Firefox can't open a `Blob` made of several pieces as a picture.
  if (plain && (isFitting || isMoving))
    return new Blob([await new Blob(plain).arrayBuffer()], picture);

  const canvas = new OffscreenCanvas(width, height);
  const context = canvas.getContext("2d")!;
  context.imageSmoothingQuality = "high";
  context.drawImage(image, 0, 0, width, height);
  image.close();
  if (WRITABLE.test(picture.type)) {
    const made = await canvas.convertToBlob({ type: picture.type, quality: QUALITY });
    if (made.size <= maxBytes) return made;
  }
  // Puts white behind transparent pixels, which would be black in a JPEG.
  context.globalCompositeOperation = "destination-over";
  context.fillStyle = "#fff";
  context.fillRect(0, 0, width, height);
  return canvas.convertToBlob({ type: "image/jpeg", quality: QUALITY });
}

async function open(picture: File): Promise<ImageBitmap> {
  try {
    // Unlike an `<img>`, `createImageBitmap` fails for a file whose end is missing.
    return await createImageBitmap(picture);
  } catch (error) {
    const isHeic = textOf(await picture.slice(4, 8).arrayBuffer()) === "ftyp";
    if (!isHeic) throw error;
    const { decodeHeic } = await import("./decodeHeic");
    return createImageBitmap(await decodeHeic(picture));
  }
}

addEventListener("message", ({ data }: MessageEvent<[File, ImageLimits]>) => {
  void limit(...data)
    .catch(() => undefined)
    .then((made) => postMessage(made));
});
