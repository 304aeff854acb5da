/*
 * Measures how bright a picture is and picks a text colour that stands out from it. The picture is
 * loaded, drawn on a canvas and read back as bytes, whose weighted mean is the result. A failure
 * on the way gives the neutral value, which isn't above the limit for bright and so leads to light
 * text.
 */
import { loadImage } from "./loadImage";

export const NEUTRAL_BRIGHTNESS = 0.5;
const BRIGHT = 0.6;
/** Of a picture with more pixels, only about `SAMPLES` of them count. */
const MOST_PIXELS = 10_000;
const SAMPLES = 100;

export const isBright = (brightness: number): boolean => brightness > BRIGHT;

/** Brightness runs from 0 (black) to 1 (white). */
export const ImageBrightnessAnalyzer = {
  // Doesn't reject: a picture that can't be loaded, or whose pixels the browser refuses to hand
  // out, counts as neutral.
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

/** Transparent pixels count as black. */
export function brightnessOf(pixels: Uint8ClampedArray): number {
  const count = pixels.length / 4;
  // Counted in pixels of four bytes each: 20,011 pixels give a step of 200.
  const step = count <= MOST_PIXELS ? 1 : Math.floor(count / SAMPLES);
  let sum = 0;
  for (let at = 0; at < pixels.length; at += step * 4) {
    // The weights add up to 1, so white gives 255.
    const luma = 0.299 * pixels[at]! + 0.587 * pixels[at + 1]! + 0.114 * pixels[at + 2]!;
    sum += (luma / 255) * (pixels[at + 3]! / 255);
  }
  // Rounded up because the loop also reads pixel 0: 20,011 / 200 is 100.06, but 101 pixels were
  // read. Needs at least one pixel.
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
