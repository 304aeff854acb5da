import { carriesNotes } from "./pictureNotes";
import type { ImageLimits, LimitedImage } from "./limitImageSize";

const QUALITY = 0.85;

async function limit({ picture, side, maxBytes }: ImageLimits): Promise<LimitedImage> {
  // Unlike an element, it fails for a picture whose end is missing.
  const image = await createImageBitmap(picture);
  if (picture.type === "image/gif") return {};

  const scale = Math.min(side / Math.max(image.width, image.height), 1);
  const isFitting = scale === 1 && picture.size <= maxBytes;
  if (isFitting && !carriesNotes(new Uint8Array(await picture.arrayBuffer()))) return {};

  const canvas = new OffscreenCanvas(
    Math.round(image.width * scale),
    Math.round(image.height * scale),
  );
  const context = canvas.getContext("2d")!;
  context.imageSmoothingQuality = "high";
  context.drawImage(image, 0, 0, canvas.width, canvas.height);
  image.close();
  return { smaller: await canvas.convertToBlob({ type: picture.type, quality: QUALITY }) };
}

const tell = (result: LimitedImage) => postMessage(result);

addEventListener("message", ({ data }: MessageEvent<ImageLimits>) => {
  limit(data).then(tell, () => tell({ isBroken: true }));
});
