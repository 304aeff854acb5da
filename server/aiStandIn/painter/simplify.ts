/*
 * Turns a picture into flat patches and dark outlines, working directly on pixel data. One path
 * builds tables of running sums and uses them to replace each pixel by the mean of its calmest
 * neighbouring square, changing the given canvas. The other blurs the picture twice and compares
 * the two results, leaving its input as it was and returning a new canvas.
 */
import { type Canvas, createCanvas } from "@napi-rs/canvas";
import { soft } from "./colour";

const CHANNELS = 3;

/** Merges details into areas of nearly one colour. */
export function gatherAreas(canvas: Canvas, reach: number): void {
  const pen = canvas.getContext("2d");
  const { width, height } = canvas;
  const image = pen.getImageData(0, 0, width, height);
  const { data } = image;
  const sums = sumsOf(data, width, height);
  // Even a tiny reach gives 1, so a square away from the borders covers at least 2 by 2 pixels.
  const size = Math.max(1, Math.round(reach));
  const stride = width + 1;
  const found = new Float64Array(CHANNELS + 1);
  for (let y = 0; y < height; y++)
    for (let x = 0; x < width; x++) {
      let calmest = Infinity;
      const at = (y * width + x) * 4;
      for (let square = 0; square < 4; square++) {
        // The two bits of `square` choose left or right and above or below, and each square
        // includes the pixel itself, so `area` is never 0. With x = 10 and size = 3, square 0
        // covers columns 7 to 10 and square 1 columns 10 to 13.
        const left = Math.max(0, square & 1 ? x : x - size);
        const right = Math.min(width, (square & 1 ? x + size : x) + 1);
        const top = Math.max(0, square & 2 ? y : y - size);
        const bottom = Math.min(height, (square & 2 ? y + size : y) + 1);
        const area = (right - left) * (bottom - top);
        let unrest = 0;
        for (let index = 0; index <= CHANNELS; index++) {
          const sum = sums[index]!;
          // The strip above and the strip to the left are taken off, and their shared corner,
          // removed twice, is added back.
          const mean =
            (sum[bottom * stride + right]! -
              sum[bottom * stride + left]! -
              sum[top * stride + right]! +
              sum[top * stride + left]!) /
            area;
          found[index] = mean;
          // Adds up to the variance over the three channels: mean of the squares minus square of
          // the means. Values 0 and 10 in one channel give 50 - 25 = 25.
          unrest += index < CHANNELS ? -mean * mean : mean;
        }
        if (unrest >= calmest) continue;
        calmest = unrest;
        // Overwriting `data` here doesn't disturb later pixels, because they read only `sums`.
        for (let channel = 0; channel < CHANNELS; channel++) data[at + channel] = found[channel]!;
      }
    }
  pen.putImageData(image, 0, 0);
}

/**
 * Sums up all pixels above and to the left of each point. With these sums, the mean of any square is found
 * quickly.
 */
function sumsOf(data: Uint8ClampedArray, width: number, height: number): readonly Float64Array[] {
  // The extra row and column stay 0, so squares touching the top or left border need no special
  // case.
  const stride = width + 1;
  const sums = Array.from({ length: CHANNELS + 1 }, () => new Float64Array(stride * (height + 1)));
  for (let y = 0; y < height; y++) {
    const row = [0, 0, 0, 0];
    for (let x = 0; x < width; x++) {
      const from = (y * width + x) * 4;
      const to = (y + 1) * stride + x + 1;
      let squares = 0;
      for (let channel = 0; channel < CHANNELS; channel++) {
        const value = data[from + channel]!;
        squares += value * value;
        row[channel]! += value;
        sums[channel]![to] = sums[channel]![to - stride]! + row[channel]!;
      }
      row[CHANNELS]! += squares;
      sums[CHANNELS]![to] = sums[CHANNELS]![to - stride]! + row[CHANNELS]!;
    }
  }
  return sums;
}

/** Draws the contours of a picture as dark lines on white. */
export function contoursOf(picture: Canvas, thickness: number): Canvas {
  const [fine, coarse] = [blurred(picture, thickness), blurred(picture, thickness * 1.6)];
  const pen = fine.getContext("2d");
  const image = pen.getImageData(0, 0, fine.width, fine.height);
  const { data } = image;
  const around = coarse.getContext("2d").getImageData(0, 0, fine.width, fine.height).data;
  for (let at = 0; at < data.length; at += 4) {
    const here = data[at]! * 0.3 + data[at + 1]! * 0.59 + data[at + 2]! * 0.11;
    // The difference is taken relative to the surroundings, and the 40 prevents division by 0 on
    // black. 100 against 120 gives 20 / 160 = 0.125.
    const there = around[at]! * 0.3 + around[at + 1]! * 0.59 + around[at + 2]! * 0.11;
    // A pixel clearly darker than its surroundings belongs to a line.
    const line = soft(0.02, 0.16, (there - here) / (there + 40));
    data[at] = data[at + 1] = data[at + 2] = 255 * (1 - line);
  }
  pen.putImageData(image, 0, 0);
  return fine;
}

function blurred(picture: Canvas, radius: number): Canvas {
  const canvas = createCanvas(picture.width, picture.height);
  const pen = canvas.getContext("2d");
  // The filter acts on what is drawn after it, so it has to be set before `drawImage`.
  pen.filter = `blur(${radius}px)`;
  pen.drawImage(picture, 0, 0);
  return canvas;
}
