/*
 * Checks the limits for usual and for long pictures, upright and lying.
 */
import { expect, it } from "vitest";
import { sizeToSend } from "./sizeToSend";

// 1000 × 2000 is exactly twice as long as wide, so it still counts as usual and shrinks by 1920 /
// 2000.
it.each([
  ["a photo", [4000, 3000], [1920, 1440]],
  ["a small photo", [640, 480], [640, 480]],
  ["a phone's screen", [1000, 2000], [960, 1920]],
  ["a long screenshot", [1170, 9000], [1080, 8308]],
  ["a panorama", [9000, 1170], [8308, 1080]],
  ["a narrow picture", [600, 9000], [600, 9000]],
  ["an extremely long picture", [1170, 40_000], [684, 23_388]],
])("sends %s of %j as %j", (_, [width, height], [sentWidth, sentHeight]) => {
  const size = { width: width!, height: height! };
  expect(sizeToSend(size)).toEqual({ width: sentWidth, height: sentHeight });
});
