/*
 * Checks that effect words alter a photo: the same face is rendered with and without them, and
 * more than 2 percent of the channel values must differ by over 25.
 */
import { readFile } from "node:fs/promises";
import { createCanvas, loadImage } from "@napi-rs/canvas";
import { expect, it } from "vitest";
import { JOBS } from "./jobs";

const SIDE = 96;

async function pixelsWith(words: string): Promise<Uint8ClampedArray> {
  const picture = await readFile(new URL("../../media/pictures/face-01.webp", import.meta.url));
  const pixels = { width: SIDE, height: SIDE };
  // The id must differ between the two renders, since jobs.ts reuses the scenes of the last id.
  const job = { id: words, words: "", pixels, seconds: 5, first: { picture, words } };
  const pen = createCanvas(SIDE, SIDE).getContext("2d");
  pen.drawImage(await loadImage(Buffer.from(await JOBS.cover(job))), 0, 0);
  return pen.getImageData(0, 0, SIDE, SIDE).data;
}

it.each(["夜晚，放天灯", "穿越星河，宇宙", "水墨"])(
  "visibly changes a photo for the effect %s",
  async (words) => {
    const [plain, changed] = [await pixelsWith(""), await pixelsWith(words)];
    const different = changed.filter((value, at) => Math.abs(value - plain[at]!) > 25);
    expect(different.length).toBeGreaterThan(changed.length * 0.02);
  },
);
