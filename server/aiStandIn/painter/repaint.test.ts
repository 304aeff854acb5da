/*
 * Repaints a half black, half transparent picture in several styles and checks that both halves
 * survive, with transparency turned into white.
 */
import { createCanvas, loadImage } from "@napi-rs/canvas";
import { expect, it } from "vitest";
import { repaint } from "./repaint";

it.each(["水墨", "赛博", "卡通", "素描", "像素", "古风"])(
  "paints a given picture in the style %s, and shows all of it",
  async (words) => {
    // A picture that is black on the left and transparent on the right.
    const own = createCanvas(80, 40);
    own.getContext("2d").fillRect(0, 0, 40, 40);
    const image = await loadImage(own.toBuffer("image/png"));
    const pixels = { width: 80, height: 80 };
    // The 80 by 40 picture fits into the square at rows 20 to 60, so row 40 crosses its middle.
    const { data } = repaint(image, { words, seed: "one", pixels, strength: 0.8 })
      .getContext("2d")
      .getImageData(0, 40, 80, 1);
    const brightnessAt = (x: number) => data[x * 4]! + data[x * 4 + 1]! + data[x * 4 + 2]!;
    expect(brightnessAt(60) - brightnessAt(20)).toBeGreaterThan(200);
  },
);
