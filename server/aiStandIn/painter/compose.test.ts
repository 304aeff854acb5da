/*
 * Checks whole scenes by composing and rendering them at a small size, then comparing pixels or
 * the looks of the cast. The reference pictures are real files, read the way a person's picture
 * would be. Colours are compared by wide limits, so small changes in painting don't break the
 * tests.
 */
import { createCanvas, loadImage } from "@napi-rs/canvas";
import { expect, it } from "vitest";
import { Dice } from "../../media/Dice";
import { compose, type SceneJob } from "./compose";
import { readReference } from "./reference";
import { render } from "./render";

const JOB: SceneJob = {
  words: "春天的湖边，女孩",
  seed: "one",
  pixels: { width: 90, height: 160 },
};

/**
 * Paints `JOB` with the given changes and returns the raw bytes, four for each pixel.
 */
function pixelsOf(job: Partial<SceneJob>, size = JOB.pixels): Uint8Array {
  const canvas = createCanvas(size.width, size.height);
  render(compose({ ...JOB, ...job }), canvas);
  return canvas.data();
}

/**
 * The mean distance per byte on a scale of 0 to 255. Both arrays need the same length.
 */
const difference = (a: Uint8Array, b: Uint8Array) =>
  a.reduce((sum, value, at) => sum + Math.abs(value - b[at]!), 0) / a.length;

const channels = (colour = "") => [1, 3, 5].map((at) => parseInt(colour.slice(at, at + 2), 16));

it("begins a film with the picture that it is made from, and paints another picture for another seed", () => {
  const picture = pixelsOf({});
  // The action differs too, so this also holds that what a person does leaves the first frame
  // nearly unchanged.
  expect(difference(picture, pixelsOf({ isFilm: true, action: "她开口说话" }))).toBeLessThan(1);
  expect(difference(picture, pixelsOf({ seed: "two" }))).toBeGreaterThan(10);
});

it("paints a person with the hair and clothes of the one in a reference picture", async () => {
  const face = new URL("../../media/pictures/face-06.webp", import.meta.url);
  const reference = readReference(await loadImage(face), "", new Dice("any"), true);
  const [look] = compose({ ...JOB, words: "海边" }, [reference]).cast;
  // The person in the reference picture has long blue hair and a white shirt.
  const [red, , blue] = channels(look?.hair);
  expect(look?.cut).toBe("long");
  expect(blue! - red!).toBeGreaterThan(60);
  // White needs all three channels high, so the lowest one is tested.
  expect(Math.min(...channels(look?.top))).toBeGreaterThan(170);
  // These words ask for a picture without people, which outweighs the person in the reference.
  expect(compose({ ...JOB, words: "海边，没有人物的安静画面" }, [reference]).cast).toEqual([]);
});

it("recognises a person in front of a wall that has nearly the colour of their skin", async () => {
  const face = new URL("../../media/pictures/cast-idol-1.webp", import.meta.url);
  const reference = readReference(await loadImage(face), "", new Dice("any"), true);
  const [look] = compose({ ...JOB, words: "海边" }, [reference]).cast;
  // The person in the reference picture has pink hair.
  const [red, green] = channels(look?.hair);
  expect(red! - green!).toBeGreaterThan(60);
});
