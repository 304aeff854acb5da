/*
 * Checks that recipes from different sources are read alike, and that written or shared ones hold
 * no files of the person. Most cases go through readRecipe, also to check what writeRecipe and
 * withPrompt return.
 */
import { expect, it } from "vitest";
import { readRecipe, sharedRecipe, withPrompt, writeRecipe } from "./recipe";

/**
 * Spread last in the cases below, so its names stand beside rival ones such as `n` and `size`.
 */
const USUAL = { model: "m", ratio: "9:16", num_outputs: 3 };

// All six recipes must give the same settings. In the last, num_outputs 3 beside the text outranks
// its n=2, and ratio "9:16" outranks its size=1:1, while the prompt comes from the text.
it.each([
  ["as JSON", { task_param: '{"model":"m","prompt":"海","size":"9:16","n":"3"}' }],
  ["as a query", { task_params: "model=m&prompt=%E6%B5%B7&ratio=9%3A16&image_num=3" }],
  ["beside it", { model: "m", prompt: "海", aspect_ratio: "9:16", num_outputs: 3 }],
  ["under names with a fixed rank", { prompt: "海", n: 1, size: "1:1", ...USUAL }],
  ["beside other records", { shots: [{ prompt: "山" }], a: { prompt: "海", n: 1 }, ...USUAL }],
  ["beside it, in part", { task_param: "model=m&n=2&prompt=%E6%B5%B7&size=1:1", ...USUAL }],
])("reads an earlier run's parameters %s", (_, recipe) => {
  const { model, settings } = readRecipe(recipe);
  expect(model).toBe("m");
  expect(settings).toMatchObject({ prompt: "海", ratio: "9:16", count: 3, watermark: true });
});

// first_frame lies inside image_url but must not become a reference as well; only the list under
// reference_image does.
it("reads a video's length and pictures, wherever they stand", () => {
  const image_url = { first_frame: "https://a/1.jpg", reference_image: ["https://a/2.jpg"] };
  const { settings, media } = readRecipe({ duration: "10s", task_param: { image_url } });
  expect(settings.duration).toBe(10);
  expect(media).toMatchObject({
    firstFrame: "https://a/1.jpg",
    references: ["https://a/2.jpg"],
  });
});

it("leaves the person's pictures out of a recipe", () => {
  const run = {
    model: "m",
    prompt: "海",
    width: 1440,
    height: 2560,
    taskCount: 1,
    watermark: true,
    referenceImageUrls: ["https://a/portrait.jpg"],
  };
  const recipe = writeRecipe({ kind: "image", run });
  expect(JSON.stringify(recipe)).not.toContain("portrait");
  // The recipe stores the size as a ratio: 1440 and 2560 share the divisor 160, which leaves 9:16.
  expect(readRecipe(recipe).settings.ratio).toBe("9:16");
});

// The key may be there, but its value must not turn into a text.
it("shares no effect for a video that was made without one", () => {
  const recipe = sharedRecipe({ prompt: "海", effect_scene: undefined });
  expect(recipe.effect_scene).toBeUndefined();
});

it("shares an asset's ratio and prompt, but no file", () => {
  const asset = {
    prompt: "转换图片风格为：油画",
    width: 1728,
    height: 2304,
    task_param: '{"audio_url":"https://a/voice.mp3","first_frame":"https://a/portrait.jpg"}',
  };
  const recipe = sharedRecipe(asset);
  // Without a ratio, the size gives it: 1728 and 2304 divided by 576 are 3 and 4. The prompt loses
  // the beginning that the restyling form had added.
  expect(recipe).toMatchObject({ prompt: "油画", ratio: "3:4" });
  expect(JSON.stringify(recipe)).not.toContain("https://a/");
});

// The new prompt is used only in the first case. A prompt inside task_param counts as the recipe's
// own, and an effect keeps the prompt empty.
it.each([
  ["without a prompt", { model: "m" }, "雨夜"],
  ["with a prompt of its own", { task_param: { prompt: "海" } }, "海"],
  ["for an effect", { effect_scene: "拥抱" }, ""],
])("gives a recipe %s the right prompt", (_, recipe, prompt) => {
  expect(readRecipe(withPrompt(recipe, "雨夜")).settings.prompt).toBe(prompt);
});
