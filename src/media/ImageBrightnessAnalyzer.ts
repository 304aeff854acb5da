import { loadImage } from "./loadImage";

/** The brightness to assume as long as a picture's own isn't known. */
export const NEUTRAL_BRIGHTNESS = 0.5;
/** Above this brightness, dark text is easier to read than light text. */
const BRIGHT = 0.6;
/** Smaller pictures are read pixel by pixel. Of larger ones, only about `SAMPLES` pixels are read. */
const MOST_PIXELS = 10_000;
const SAMPLES = 100;

export const isBright = (brightness: number): boolean => brightness > BRIGHT;

/** Brightness runs from 0 (black) to 1 (white). */
export const ImageBrightnessAnalyzer = {
  async analyzeImageBrightness(source: string | Blob): Promise<number> {
    try {
      return brightnessOf(pixelsOf(await loadImage(source)));
    } catch {
      return NEUTRAL_BRIGHTNESS;
    }
  },

  getRecommendedForegroundColor: (brightness: number): string =>
    isBright(brightness) ? "rgb(0 0 0 / 0.8)" : "rgb(255 255 255 / 0.9)",
};

/** Takes four bytes for each pixel: red, green, blue and alpha. Transparent pixels count as black. */
export function brightnessOf(pixels: Uint8ClampedArray): number {
  const count = pixels.length / 4;
  const step = count <= MOST_PIXELS ? 1 : Math.floor(count / SAMPLES);
  let sum = 0;
  for (let at = 0; at < pixels.length; at += step * 4) {
    const luma = 0.299 * pixels[at]! + 0.587 * pixels[at + 1]! + 0.114 * pixels[at + 2]!;
    sum += (luma / 255) * (pixels[at + 3]! / 255);
  }
  return sum / Math.ceil(count / step);
}

function pixelsOf(image: HTMLImageElement): Uint8ClampedArray {
  const { naturalWidth: width, naturalHeight: height } = image;
  const context = new OffscreenCanvas(width, height).getContext("2d", {
    willReadFrequently: true,
  })!;
  context.drawImage(image, 0, 0);
  return context.getImageData(0, 0, width, height).data;
}
