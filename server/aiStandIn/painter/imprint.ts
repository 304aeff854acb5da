import { type Canvas, createCanvas, type Image } from "@napi-rs/canvas";

/** Each takes in all of the one before, which a single step from a large picture to a tiny one doesn't. */
const SIDES = [128, 32, 8];
/** How far the colours of a copy may be off, of 255. Other pictures are off by 15 and more. */
const MOST_OFF = 12;

/** The colours of a picture in a few large fields. Copies that were made smaller or packed anew have them too. */
export function imprintOf(picture: Canvas | Image): number[] {
  const smallest = SIDES.reduce<Canvas | Image>((from, side) => {
    const canvas = createCanvas(side, side);
    const pen = canvas.getContext("2d");
    pen.imageSmoothingQuality = "high";
    pen.drawImage(from, 0, 0, side, side);
    return canvas;
  }, picture) as Canvas;
  return [...smallest.data()];
}

export const isCopy = (imprint: readonly number[], original: readonly number[]): boolean =>
  original.every((value, at) => Math.abs(value - imprint[at]!) < MOST_OFF);
