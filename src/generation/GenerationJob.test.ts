/*
 * Follows a model's settings from the server's raw config to a finished job. Some tests use the
 * models of the test server, loaded once for all of them, and others build a config by hand to fix
 * how `readModel` treats odd forms. The jobs are compared by the run that would be sent.
 */
import { beforeAll, expect, it } from "vitest";
import { useTestServer } from "../api/testServer";
import { RecordReader } from "../kernel/RecordReader";
import { type GenerationModel, loadModels, readModel } from "./GenerationModel";
import { fitSettings, pictureJob, videoJob, priceOf } from "./GenerationJob";
import { readRecipe } from "./recipe";

const server = useTestServer({ samples: "people" });
const NO_MEDIA = { references: [] };
const BASIC = { prompt: "猫", count: 1, watermark: true };

/**
 * One entry of a model's config, in the form that `readModel` reads.
 */
const item = (id: string, rest: object) => ({ id, ...rest });

let pictures: readonly GenerationModel[];
let videos: readonly GenerationModel[];
const named = (models: readonly GenerationModel[], name: string) =>
  models.find((model) => model.wireName === name)!;

beforeAll(async () => {
  await server.endAllowance(await server.signIn());
  [pictures, videos] = await Promise.all([loadModels("image"), loadModels("video")]);
});

it("keeps only the settings that the new model offers", () => {
  // These wishes fit no single model. The count of 8 is cut to the picture model's 4, while its
  // ratio is offered and stays.
  const chosen = { ...BASIC, count: 8, ratio: "9:16-2K", resolution: "1080p", duration: 10 };
  expect(fitSettings(chosen, named(pictures, "moying-image-2"))).toMatchObject({
    count: 4,
    ratio: "9:16-2K",
  });
  // This model doesn't have "9:16-2K", so the ratio of the same shape is taken. Resolution and
  // duration have no such likeness and fall back to the model's usual ones.
  expect(fitSettings(chosen, named(videos, "liuguang-reference"))).toMatchObject({
    ratio: "9:16",
    resolution: "720p",
    duration: 5,
  });
});

it("makes a picture again as large as it was", () => {
  // The recipe has a width and a height but no ratio, and the same size has to come out of
  // `pictureJob`.
  const { settings } = readRecipe({ prompt: "猫", width: 4096, height: 4096 });
  const { run } = pictureJob(named(pictures, "qingcao-image"), { ...BASIC, ...settings }, NO_MEDIA);
  expect(run).toMatchObject({ width: 4096, height: 4096 });
});

it("sends no file that the model doesn't take, and an effect with its own length", async () => {
  // More media than the model takes: the first frame passes, the audio is dropped, and the
  // references are cut to none.
  const media = { references: ["a", "b"], firstFrame: "c", audio: "d" };
  const { run } = videoJob(named(videos, "qimeng-effects"), { ...BASIC, scene: "ink" }, media);
  expect(run).toMatchObject({
    effectScene: "ink",
    resolution: "1080p",
    duration: 5,
    firstFrameUrl: "c",
    audioUrl: undefined,
    referenceImageUrls: [],
  });
});

// `BASIC` names no ratio, resolution, duration or scene, so all of these have to come from the
// model or the fallbacks.
it("makes a job with a price for each model and its usual settings", async () => {
  const jobs = [
    ...pictures.map((model) => pictureJob(model, BASIC, NO_MEDIA)),
    ...videos.map((model) => videoJob(model, BASIC, NO_MEDIA)),
  ];
  // The prices are asked for one after the other, and a rejected request fails the test.
  for (const job of jobs) expect(await priceOf(job)).toBeGreaterThan(0);
});

it("reads a model's settings in all forms that servers send", () => {
  // Numbers may come as text or as numbers, and "x" is dropped. The durations come out as 5 and
  // 10, with "10s" as the label that was lacking. The default of 7 isn't offered, so 5 becomes the
  // usual one. Being required counts only together with `isCanUse`: the first frame has both, but
  // the last frame lacks it and ends as "none".
  const config = [
    item("duration", {
      limit: [{ value: "10" }, { value: 5, label: "5秒" }, { value: "x" }],
      defaultValue: 7,
    }),
    item("audio_url", { value: [{ type: "isCanUse", value: 2 }] }),
    item("first_frame", {
      value: [
        { type: "isCanUse", value: "1" },
        { type: "isRequired", value: "1" },
      ],
    }),
    item("reference_image", { value: [{ type: "isCanUse", value: 1 }] }),
    item("last_frame", { value: [{ type: "isRequired", value: 1 }] }),
    item("effect_scene", { value: [{ name: "雪", value: "snow" }] }),
  ];
  const model = readModel(new RecordReader({ id: 7, config_detail: { config } }), "video");
  expect(model).toMatchObject({
    id: "7",
    wireName: "7",
    durations: { usual: 5, all: [{ label: "5秒" }, { label: "10s" }] },
    audio: "none",
    firstFrame: "required",
    lastFrame: "none",
    references: "optional",
    mostReferences: 1,
    scenes: [],
  });
  // An answer without a config gives no model at all, instead of one without settings.
  expect(readModel(new RecordReader({ id: 8 }), "video")).toBeUndefined();
});

/**
 * The size stands only in the label. The square comes first, so a picture that begins with 1440
 * shows that the first upright ratio was preferred to it.
 */
const RATIOS = [
  { value: "1:1-a", label: "2048x2048" },
  { value: "9:16-a", label: "1440x2560" },
  { value: "9:16-b", label: "2160x3840" },
];

// Each row has the end of the test's name, the config entries and the width to expect. In the last
// row neither a ratio nor a size is given, and 1440 comes from the usual 9:16 size.
it.each([
  ["upright, in the size that stands in the label", [item("image_ratio", { limit: RATIOS })], 1440],
  [
    "as the model says if it offers nothing upright",
    [item("image_ratio", { limit: [RATIOS[0]] })],
    2048,
  ],
  ["in the model's size", [item("width", { value: "800" }), item("height", { value: 600 })], 800],
  ["upright if nothing is said", [], 1440],
])("begins a picture %s", (_, items, width) => {
  // For a picture model, an entry for references without any rules means that they are optional.
  const config = [item("reference_image", { value: [] }), ...items];
  const model = readModel(new RecordReader({ id: 7, config_detail: { config } }), "image")!;
  expect(model.references).toBe("optional");
  expect(pictureJob(model, BASIC, NO_MEDIA).run).toMatchObject({ width });
});
