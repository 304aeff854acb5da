import { loadImage } from "./loadImage";

/** More than the cropped picture can show, and less than phones refuse to draw. */
const LONGEST_SIDE = 2048;
const JPEG_QUALITY = 0.88;

export interface AssetImageExportResult {
  file: Blob;
  width: number;
  height: number;
}

/** A picked picture as an upright JPEG of a handy size, or none if the browser can't read it. */
export async function exportAssetImageForCrop(
  picked: Blob,
): Promise<AssetImageExportResult | undefined> {
  try {
    const image = await loadImage(picked);
    const scale = Math.min(1, LONGEST_SIDE / Math.max(image.naturalWidth, image.naturalHeight));
    const width = Math.round(image.naturalWidth * scale);
    const height = Math.round(image.naturalHeight * scale);

    const canvas = new OffscreenCanvas(width, height);
    const context = canvas.getContext("2d")!;
    // A JPEG has no transparency; without this it would turn black.
    context.fillStyle = "#fff";
    context.fillRect(0, 0, width, height);
    context.drawImage(image, 0, 0, width, height);
    const file = await canvas.convertToBlob({ type: "image/jpeg", quality: JPEG_QUALITY });
    return { file, width, height };
  } catch {
    return undefined;
  }
}
