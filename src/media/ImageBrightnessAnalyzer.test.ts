/*
 * Checks the brightness on pixel lists built from a function of the index. Their lengths lie on
 * both sides of 10,000, where measuring changes from every pixel to samples.
 */
import { expect, it } from "vitest";
import { brightnessOf, ImageBrightnessAnalyzer } from "./ImageBrightnessAnalyzer";

const WHITE = [255, 255, 255, 255];
const BLACK = [0, 0, 0, 255];

// 20,011 pixels are read in steps of 200, which makes 101 samples. With 10,100 the step is 101 and
// meets only the white ones, hence 1.
it.each<[string, number, (index: number) => number[], number]>([
  ["a large white picture", 20_011, () => WHITE, 1],
  ["red", 4, () => [255, 0, 0, 255], 0.299],
  ["blue", 4, () => [0, 0, 255, 255], 0.114],
  ["a transparent picture", 4, () => [255, 255, 255, 0], 0],
  ["every pixel of a small picture", 10_000, (index) => (index % 100 ? BLACK : WHITE), 0.01],
  ["samples of a larger one", 10_100, (index) => (index % 101 ? BLACK : WHITE), 1],
])("measures %s", (_, length, colourAt, brightness) => {
  const pixels = Array.from({ length }, (__, index) => colourAt(index)).flat();
  expect(brightnessOf(new Uint8ClampedArray(pixels))).toBeCloseTo(brightness, 5);
});

// Plain text fails to load as a picture.
it("calls a picture that can't be read neither dark nor bright", async () => {
  expect(await ImageBrightnessAnalyzer.analyzeImageBrightness(new Blob(["no picture"]))).toBe(0.5);
});
