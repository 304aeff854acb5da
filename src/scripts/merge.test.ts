/*
 * Checks that merging a shot from two devices leaves no choice of a picture that the merged shot
 * doesn't have.
 */
import { expect, it } from "vitest";
import { isSame, keepWords, merge } from "./merge";

const shot = {
  shot_number: 1,
  description: "雨夜的码头",
  generated_images: ["a1", "a2"],
  selected_image_url: "a1",
};
const repainted = { ...shot, generated_images: ["b1", "b2"], selected_image_url: "b2" };
const replanned = { shot_number: 1, description: "清晨的灯塔", generated_images: [] };

// In the first row `keepWords` settles on "a2", which isn't among "b1" and "b2", so the choice of
// the other side, "b2", is taken instead.
it.each([
  ["a choice among old pictures", { ...shot, selected_image_url: "a2" }, repainted, repainted],
  ["a choice in an old plan", { ...shot, selected_image_url: "a2" }, replanned, replanned],
  ["a choice in a former plan elsewhere", replanned, repainted, replanned],
  ["nothing", { ...shot, image_ratio: "1:1" }, repainted, { ...repainted, image_ratio: "1:1" }],
])("drops %s when two devices are merged", (_, mine, theirs, joined) => {
  expect(isSame(merge([shot], [mine], [theirs], keepWords), [joined])).toBe(true);
});
