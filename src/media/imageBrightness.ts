import aiPhotoBackground from "./assets/ai-photo.svg";
import { loadImage } from "./loadImage";

/** Pictures are measured at this width and height: their mean brightness stays the same. */
const SIDE = 32;
const UNKNOWN = 0.5;

/** How bright a picture is, from 0 (black) to 1 (white). What is transparent counts as black. */
export async function analyzeImageBrightness(source: string | Blob): Promise<number> {
  try {
    const image = await loadImage(source);
    const context = new OffscreenCanvas(SIDE, SIDE).getContext("2d")!;
    context.drawImage(image, 0, 0, SIDE, SIDE);
    return brightnessOf(context.getImageData(0, 0, SIDE, SIDE).data);
  } catch {
    return UNKNOWN;
  }
}

/** How bright the background of the AI photo page is. No picture of the network, whatever the name says. */
export const analyzeNetworkImageBrightness = () => analyzeImageBrightness(aiPhotoBackground);

/** The mean luma of RGBA pixels, by the weights of BT.601. */
export function brightnessOf(pixels: ArrayLike<number>): number {
  let sum = 0;
  for (let at = 0; at < pixels.length; at += 4) {
    const luma = 0.299 * pixels[at]! + 0.587 * pixels[at + 1]! + 0.114 * pixels[at + 2]!;
    sum += luma * pixels[at + 3]!;
  }
  return sum / (pixels.length / 4) / 255 ** 2;
}

/** A legible colour for text over a picture. */
export function getRecommendedForegroundColor(brightness: number): string {
  return brightness > 0.6 ? "rgb(0 0 0 / 0.8)" : "rgb(255 255 255 / 0.9)";
}
