import { type Canvas, createCanvas, type Image } from "@napi-rs/canvas";

/** The steps in which a picture is scaled down. With a single step, the colours would be less exact. */
const SIDES = [128, 32, 8];
const MOST_OFF = 12;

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

export const isCopy = (imprint: readonly number[], original: Uint8Array): boolean =>
  original.every((value, at) => Math.abs(value - imprint[at]!) < MOST_OFF);
