/*
 * Checks which spellings of a video's settings `readPrefill` understands, and that it leaves the
 * rest as they were.
 */
import { expect, it } from "vitest";
import { readPrefill } from "./videoSettings";

const WAS = { duration: 10, resolution: "480p", ratio: "3:4" };

// The fourth row changes nothing: 15 seconds is beyond the longest choice of 12, no label contains
// "21:9", and 1.5 is more than 0.03 away from each shape.
it.each([
  [
    { vd: "8", rs: " 1080P", ar: "1:1" },
    { duration: 8, resolution: "1080p", ratio: "1:1" },
  ],
  [
    { video_resolution: "1280x720", aspectRatio: 1.78 },
    { resolution: "720p", ratio: "16:9" },
  ],
  [
    { resolution: "8k", w: 1080, video_height: "1920" },
    { resolution: "1080p", ratio: "9:16" },
  ],
  [{ duration: 15, ratio: "21:9", aspect_ratio_numeric: "1.5" }, {}],
  [undefined, {}],
])("fills the settings from %j", (params, changes) => {
  expect(readPrefill(params, WAS).settings).toEqual({ ...WAS, ...changes });
});

it("takes the first prompt that it finds, however deeply nested", () => {
  // The empty `text` is passed over, and `Input_Text` matches although its case differs.
  const params = { text: "", inner: { Input_Text: "海" }, prompt: "山" };
  expect(readPrefill(params, WAS).prompt).toBe("海");
});
