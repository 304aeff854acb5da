/*
 * Runs the generation calls against the test server and checks what a person would notice: the
 * price taken, the finished results, the points given back, and refusals that cost nothing. The
 * tests share one server and its signed-in account, so balances are compared with a reading from
 * the same test, and a test that switches accounts signs in again at its end. `decided()` makes
 * the paid decision that a submission needs.
 */
import { beforeAll, expect, it, vi } from "vitest";
import { getUserAssets } from "./assets";
import {
  generateImage,
  generateVideo,
  getAimodelStatus,
  getLimitConfig,
  getLimitConfigAll,
  getUserLimitImage,
  getUserLimitVideo,
  type ImageRun,
  ModelType,
  type VideoRun,
} from "./generation";
import { getPointsRecord } from "./points";
import { lacksPoints } from "./lacksPoints";
import { decided } from "./testDecision";
import { useTestServer } from "./testServer";

const server = useTestServer();
// The `void` makes the hook return nothing, since vitest would call a returned function as a
// teardown.
beforeAll(async () => void (await server.endAllowance(await server.signIn())));

/**
 * The time that the endless run is given, 900,000 ms, after which it must count as failed.
 */
const QUARTER_HOUR_MS = 15 * 60_000;
/** Painting takes a while, and much longer on a busy machine. */
const PATIENCE = { timeout: 100_000, interval: 100 };
// Ten seconds more than `PATIENCE`, so that a single wait that runs out reports its own failed
// assertion before the test is cut off.
vi.setConfig({ testTimeout: 110_000 });
const IMAGE: ImageRun = {
  model: "qingcao-image",
  prompt: "雨后的竹林",
  width: 360,
  height: 640,
  taskCount: 2,
  referenceImageUrls: [],
  watermark: true,
};
const VIDEO: VideoRun = {
  model: "liuguang-video-2",
  prompt: "海上日出",
  resolution: "480p",
  duration: 5,
  ratio: "16:9",
  referenceImageUrls: [],
  watermark: true,
};

const names = async (models: ReturnType<typeof getLimitConfig>) =>
  (await models).map((model) => model.text("nameId"));
/**
 * The failing `expect` is what makes `waitFor` ask again, every 100 ms. A failed task ends the
 * wait as well, so callers check the state themselves.
 */
const endOf = (taskNumber: string) =>
  vi.waitFor(async () => {
    const status = await getAimodelStatus(taskNumber);
    expect(status.state).not.toBe("running");
    return status;
  }, PATIENCE);
/**
 * The first entry is enough, as its `lastQuota` serves as the current balance. It counts
 * hundredths of a point, unlike the prices.
 */
const balance = async () => (await getPointsRecord(1, 1)).items[0]!.lastQuota;

it("makes pictures for the price it named, which then are the person's", async () => {
  const before = await balance();
  const cost = await getUserLimitImage(IMAGE.model, IMAGE.taskCount);
  const taskNumber = await generateImage(IMAGE, decided());
  // A price of 8 points lowers the balance by 800. It is taken on submission, while the task still
  // runs.
  expect(await balance()).toBe(before - cost * 100);
  expect(await getAimodelStatus(taskNumber)).toMatchObject({ state: "running", results: [] });

  const { state, results } = await endOf(taskNumber);
  expect(state).toBe("done");
  expect(results).toHaveLength(2);
  const { items } = await getUserAssets(1, "image");
  // The assets come newest first, so the last picture of the task leads the list.
  expect(items.slice(0, 2).map(({ assetUrl }) => assetUrl)).toEqual(
    results.map(({ url }) => url).toReversed(),
  );
});

it("makes a video of the shape asked for", async () => {
  const cost = await getUserLimitVideo(VIDEO.duration, VIDEO.model, VIDEO.resolution);
  expect(cost).toBeGreaterThan(0);
  const taskNumber = await generateVideo(VIDEO, decided());
  expect(await endOf(taskNumber)).toMatchObject({
    state: "done",
    results: [{ url: expect.stringMatching(/\.mp4$/), thumbnailUrl: expect.any(String) }],
  });
  const [asset] = (await getUserAssets(1, "video")).items;
  // 480 lines at 16:9 make a width of 853.3, for which the even 854 is expected.
  expect(asset).toMatchObject({ aiTaskId: taskNumber, width: 854, height: 480 });
});

it("gives the points back for what failed, brought nothing or never ends", async () => {
  const before = await balance();
  const failure = { state: "failed", errorMessage: "生成失败，请换个描述再试" };
  await server.setOutcome("failed");
  expect(await endOf(await generateImage(IMAGE, decided()))).toMatchObject(failure);
  expect(await balance()).toBe(before);

  await server.setOutcome("empty");
  // Checks only that the run has ended without results; what matters is that the points come back.
  expect(await endOf(await generateImage(IMAGE, decided()))).toMatchObject({ results: [] });
  expect(await balance()).toBe(before);

  await server.setOutcome("endless");
  const endless = await generateImage(IMAGE, decided());
  expect(await getAimodelStatus(endless)).toMatchObject({ state: "running" });
  // An endless run never leaves "running" by itself, so `endOf` would time out here; the time is
  // skipped on the server instead.
  server.pass(QUARTER_HOUR_MS);
  expect(await getAimodelStatus(endless)).toMatchObject(failure);
  expect(await balance()).toBe(before);
});

it("pays once for a submission whose reply was lost", async () => {
  const once = decided();
  const taskNumber = await generateImage(IMAGE, once);
  const after = await balance();
  // The same decision object again plays the retry. It must lead to the first task and leave the
  // balance as it was after the first payment.
  expect(await generateImage(IMAGE, once)).toBe(taskNumber);
  expect(await balance()).toBe(after);
});

it("says when there are too few points", async () => {
  await server.endAllowance(await server.signIn(2));
  const run = { ...VIDEO, duration: 10, resolution: "1080p" };
  let failure: unknown;
  // Submits until one run is refused; a success yields undefined and the loop goes on. The runs
  // are endless so that none fails meanwhile and gives its points back, which would keep the
  // balance from falling.
  while (!failure) {
    await server.setOutcome("endless");
    failure = await generateVideo(run, decided()).then(
      () => undefined,
      (error: unknown) => error,
    );
  }
  // Makes sure that the loop ended for want of points and not through some other error.
  expect(lacksPoints(failure)).toBe(true);
  await server.signIn();
});

it("shows nobody the tasks of others", async () => {
  const taskNumber = await generateImage(IMAGE, decided());
  // Another account asks for the task, and is told the same as if the task didn't exist.
  await server.signIn(1);
  await expect(getAimodelStatus(taskNumber)).rejects.toThrow("任务不存在");
  await server.signIn();
});

// Each row changes one field of `VIDEO`. The last two rows need only another model, because
// `VIDEO` has neither a first frame nor an effect.
it.each([
  ["a model that isn't there", { model: "nothing" }, "该模型已下线"],
  ["a length not offered", { duration: 7 }, "该模型不支持所选的时长或清晰度"],
  ["no first frame where one is needed", { model: "huisheng-lipsync" }, "请上传首帧图片"],
  ["no effect chosen", { model: "qimeng-effects" }, "请填写完整"],
])("refuses a video with %s, and takes nothing", async (_, changes, text) => {
  const before = await balance();
  await expect(generateVideo({ ...VIDEO, ...changes }, decided())).rejects.toThrow(text);
  expect(await balance()).toBe(before);
});

it("offers models for both kinds, and retired ones only for older posts", async () => {
  expect(await names(getLimitConfig(ModelType.video))).toContain(VIDEO.model);
  expect(await names(getLimitConfig(ModelType.image))).not.toContain("moying-image-1");
  expect(await names(getLimitConfigAll(ModelType.image))).toContain("moying-image-1");
  // A server error has to reach the caller and not pass for an empty list of models.
  await server.fail({ path: "/api/v1/config/limit", status: 500 });
  await expect(getLimitConfig(ModelType.image)).rejects.toThrow();
});
