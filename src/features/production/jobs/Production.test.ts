/*
 * Tests the production of shots, pictures and clips from the order to the result in the script,
 * against a test server. Each test creates a script, opens its production, asks for wishes and
 * waits until no job is left without a failure. Many end the production's scope and open it again,
 * as a restart of the app would, to check what the stored jobs do then.
 */
import { when } from "mobx";
import { afterEach, beforeEach, expect, it, onTestFinished, vi } from "vitest";
import { getUserAssets } from "../../../api/assets";
import { generateSceneShots } from "../../../api/scripts/scriptGeneration";
import { EpisodeModel } from "../../../api/scripts/EpisodeModel";
import { SceneModel } from "../../../api/scripts/SceneModel";
import { ShotModel } from "../../../api/scripts/ShotModel";
import { session } from "../../../api/Session";
import { useTestServer } from "../../../api/testServer";
import { KeyedQueue } from "../../../kernel/KeyedQueue";
import { changePart } from "../../../scripts/changePart";
import { openScript } from "../../../scripts/openScript";
import { CustomSnackBar } from "../../../ui/CustomSnackBar";
import { lossesBetween } from "../../../scripts/losses";
import { clearFor } from "./Job";
import { openProduction } from "./openProduction";
import type { Production } from "./Production";
import { shotPlace, type ShotWish, type Wish } from "./Wish";

/**
 * Kept before a test replaces fetch, so that the replacement can pass requests on without calling
 * itself.
 */
const fetchReally = globalThis.fetch;
const server = useTestServer({ samples: "people" });
beforeEach(() => server.signIn());
afterEach(() => vi.restoreAllMocks());
// Resolves at once, so that code waiting for the network goes on without a delay.
vi.mock("../../../platform/networkReturns", () => ({ networkReturns: () => Promise.resolve() }));

/** Pictures take a while, and much longer on a busy machine. */
vi.setConfig({ testTimeout: 120_000 });
/**
 * Shorter than the test timeout, so that a wait that fails reports its own expectation first.
 */
const PATIENCE = { timeout: 100_000, interval: 50 };
/**
 * Ten minutes. Moving the clock on by this much makes a clip's task time out.
 */
const CLIP_LIMIT_MS = 600_000;
/**
 * For wishes that replace nothing, or nothing the person has agreed to lose.
 */
const NOTHING = new Map();

/**
 * Makes a script with one episode and a scene per description, numbered from 1. It is saved and
 * closed before the production opens, which therefore has to load the script by its id.
 */
async function begin(...descriptions: string[]) {
  const work = await openScript();
  const scenes = descriptions.map(
    (description, index) =>
      new SceneModel({ id: `scene_${crypto.randomUUID()}`, sceneNumber: index + 1, description }),
  );
  const episode = new EpisodeModel({ id: crypto.randomUUID(), episodeNumber: 1, scenes });
  work.change((script) => script.copyWith({ title: "雨夜", episodes: [episode] }));
  await work.save();
  work.end();
  return { production: await openProduction(work.script.id), scenes };
}

/**
 * Waits until only failed jobs remain. Successful jobs leave the map, and an empty map counts as
 * settled too, so tests must check the results themselves.
 */
const settled = (production: Production) =>
  vi.waitFor(
    () => expect([...production.jobs.values()].every(({ failure }) => failure)).toBe(true),
    PATIENCE,
  );
const scenesOf = ({ work }: Production) => work.script.episodes[0]!.scenes;
/**
 * The kind doubles as the batch's id, which is why the tests can call progressOf("shots") or
 * stop("clip").
 */
const batchOf = (kind: Wish["kind"], size: number) => ({
  id: kind,
  kind,
  size,
  title: "",
  success: "全部完成",
  partly: "",
});
const plan = ({ id }: SceneModel): Wish => ({ kind: "shots", sceneId: id });

it("continues a batch after a failure, and reports its progress", async () => {
  const { production, scenes } = await begin("雨。", "演示失败", "雪。");
  await production.ask(scenes.map(plan), NOTHING, batchOf("shots", 3));
  // Read right after asking, when all three jobs are stored but none has finished.
  expect(production.progressOf("shots")).toMatchObject({ done: 0, failed: 0, size: 3 });

  await settled(production);
  // The progress goes away although one scene failed. The failure itself stays readable at the
  // place of its wish.
  expect(production.progressOf("shots")).toBeUndefined();
  expect(scenesOf(production).map(({ shots }) => shots.length > 0)).toEqual([true, false, true]);
  expect(production.failureAt(`shots ${scenes[1]!.id}`)).toContain("失败");
  production.leave();
});

it("pays only once for a picture, despite a double tap, a lost answer and a reload", async () => {
  const { production, scenes } = await begin("雨。");
  await production.ask([plan(scenes[0]!)]);
  await settled(production);
  // Counted after the shots are planned, so that the difference at the end comes from the picture
  // order alone.
  const before = (await getUserAssets(1, "image")).items.length;

  const wish: Wish = { kind: "picture", sceneId: scenes[0]!.id, shotNumber: 1, ratio: "1:1" };
  // The server does the work, but its answer doesn't arrive. A careless repetition would then make
  // the pictures a second time.
  await server.fail({ path: "/api/v1/ai/shot/generate-images", lose_answer: true });
  // Both calls want the same place, so they must end up as a single job.
  await Promise.all([production.ask([wish]), production.ask([wish])]);
  expect(production.jobs.size).toBe(1);
  // Ends the production, as if the app were closed.
  production.scope.end();

  const reopened = await openProduction(production.work.script.id);
  // Makes sure that the jobs are read from storage and not carried on by the former object.
  expect(reopened).not.toBe(production);
  await settled(reopened);
  expect(reopened.jobs.size).toBe(0);
  expect(scenesOf(reopened)[0]!.shots[0]!.generatedImages).toHaveLength(3);
  // One order makes 3 pictures. A second paid order would raise the difference to 6.
  expect((await getUserAssets(1, "image")).items.length - before).toBe(3);
  reopened.leave();
});

it.each<[Wish["kind"], ShotModel[]]>([
  ["shots", []],
  ["picture", [new ShotModel({ shotNumber: 1, imagePrompt: "一把伞" })]],
])("keeps the answer to an order (%s) if the login has run out", async (kind, shots) => {
  // Replaces the browser's locks by a queue in memory that both productions of this test share.
  const tabs = new KeyedQueue();
  vi.stubGlobal("navigator", { locks: { request: tabs.run.bind(tabs) } });
  onTestFinished(() => void vi.unstubAllGlobals());
  const { production, scenes } = await begin("雨。");
  const { id: sceneId } = scenes[0]!;
  production.work.change((script) => changePart(script, sceneId, { shots }));

  // Counts the generation requests. The first one triggers the change of login below and the
  // second would mean a repeated order.
  let orders = 0;
  let reopened: Production | undefined;
  const sent = vi.spyOn(globalThis, "fetch").mockImplementation(async (url, options) => {
    // The server also puts the result into its own copy of the script, which would hide a lost answer.
    if (orders > 0 && String(url).endsWith("/full")) return new Response("", { status: 503 });
    const answer = await fetchReally(url, options);
    // The server has already answered here, but the answer is held back until the login has ended,
    // a new one exists and a second production is open. The first production thus receives it too
    // late for its own login.
    if (String(url).includes("/generate-") && ++orders === 1) {
      await session.endLogin();
      await server.signIn();
      reopened = await openProduction(production.work.script.id);
    }
    return answer;
  });
  onTestFinished(() => void sent.mockReset());
  const wish = { kind, sceneId, shotNumber: 1, ratio: "1:1" } as Wish;
  await production.ask([wish]);
  // The second production is created inside the replaced fetch, so it doesn't exist yet when ask
  // returns.
  const next = await vi.waitUntil(() => reopened, PATIENCE);
  await settled(next);
  const { script } = next.work;
  // Clearing the wish's place would lose something, which proves that the result has reached the
  // script.
  expect(lossesBetween(script, clearFor(script, wish)).size).toBeGreaterThan(0);
  // The result came from the kept answer, not from a second order.
  expect(orders).toBe(1);
  next.leave();
});

it("resumes no failed job by itself, and replaces nothing that another device has made", async () => {
  const { production, scenes } = await begin("雨。", "雪。");
  const [rain, snow] = scenes as [SceneModel, SceneModel];
  const path = "/api/v1/script-generation/generate-scene-shots";
  await server.fail({ path, status: 503 });
  await production.ask([plan(rain)]);
  await settled(production);
  production.scope.end();

  const reopened = await openProduction(production.work.script.id);
  // Calls the server directly, past the production, as another device would. The opened script
  // doesn't know of these shots yet.
  await generateSceneShots(snow.id);
  // Set up after the direct call, so that this call isn't counted among the production's requests.
  const sent = vi.spyOn(globalThis, "fetch").mockClear();
  const told = vi.spyOn(CustomSnackBar, "showCenterToast").mockClear();
  await reopened.ask([plan(snow)], NOTHING, batchOf("shots", 1));
  await settled(reopened);
  expect(told).toHaveBeenLastCalledWith("全部完成");
  // Covers both halves of the test: no request for the failed scene, and none for the scene that
  // already has shots.
  expect(sent.mock.calls.filter(([url]) => String(url).endsWith(path))).toEqual([]);
  expect(scenesOf(reopened).map(({ shots }) => shots.length > 0)).toEqual([false, true]);
  reopened.leave();
});

it("reports the progress of a stopped batch, but no success", async () => {
  const { production, scenes } = await begin("雨。", "雪。", "雾。");
  const told = vi.spyOn(CustomSnackBar, "showCenterToast").mockClear();
  const path = "/api/v1/script-generation/generate-scene-shots";
  // The delay leaves time to stop the batch after the first scene, before the others are done.
  await server.fail({ path, delay_ms: 1000, times: 3 });
  await production.ask(scenes.map(plan), NOTHING, batchOf("shots", 3));
  await when(() => production.progressOf("shots")?.done === 1);
  // Jobs that haven't begun are dropped. One that has begun finishes outside the batch, so the
  // message counts 1 of 3.
  await production.stop("shots");
  await settled(production);
  expect(told).toHaveBeenCalledWith(expect.stringContaining("完成1/3"));
  expect(told).not.toHaveBeenCalledWith("全部完成");
  production.leave();
});

/**
 * Wishes for all shots of a scene, with the ratio 9:16. The test about another ratio relies on
 * this value.
 */
const wishesFor = (kind: ShotWish["kind"], { id, shots }: SceneModel) =>
  shots.map(({ shotNumber }): Wish => ({ kind, sceneId: id, shotNumber, ratio: "9:16" }));

it("uses the newest prompt for a picture that had to wait", async () => {
  const { production, scenes } = await begin("雨。");
  const [scene] = scenes as [SceneModel];
  const describe = (...prompts: string[]) =>
    production.work.change((script) =>
      changePart(script, scene.id, {
        shots: prompts.map(
          (imagePrompt, index) => new ShotModel({ shotNumber: index + 1, imagePrompt }),
        ),
      }),
    );
  // Two shots, because jobs of one batch and kind run one after the other. The second picture has
  // to wait for the first.
  describe("一把伞", "一封信");
  // Both orders are refused, since the test looks at the request bodies and needs no pictures.
  await server.fail({ path: "/api/v1/ai/shot/generate-images", status: 422, times: 2 });
  const sent = vi.spyOn(globalThis, "fetch");
  await production.ask(
    wishesFor("picture", scenesOf(production)[0]!),
    NOTHING,
    batchOf("picture", 2),
  );
  // Changes the second prompt while its job still waits. The request must carry the new text, so
  // the brief may not be written when the wish is stored.
  describe("一把伞", "一盏灯");
  await settled(production);
  const jobs = sent.mock.calls.filter(([url]) => String(url).endsWith("generate-images"));
  expect(jobs.map(([, request]) => request?.body)).toEqual([
    expect.stringContaining("一把伞"),
    expect.stringContaining("一盏灯"),
  ]);
  production.leave();
});

it("makes no clip from a picture with another ratio, but waits for the new picture", async () => {
  const { production, scenes } = await begin("雨。");
  const [scene] = scenes as [SceneModel];
  // The old picture is 16:9, while the wishes below ask for 9:16.
  const shot = new ShotModel({ shotNumber: 1, selectedImageUrl: "/old.jpg", imageRatio: "16:9" });
  production.work.change((script) => changePart(script, scene.id, { shots: [shot] }));
  const painted = scenesOf(production)[0]!;
  // The new picture fails, so the clip finds only the old one when its turn comes.
  await server.fail({ path: "/api/v1/ai/shot/generate-images", status: 422 });
  const { script } = production.work;
  const pictures = wishesFor("picture", painted);
  // Clears the pictures one after the other and compares the outcome with the script. The result
  // is the consent to replace the old picture.
  const agreed = lossesBetween(script, pictures.reduce(clearFor, script));
  await production.ask([...pictures, ...wishesFor("clip", painted)], agreed);
  await settled(production);
  expect(production.failureAt(shotPlace("clip", scene.id, 1))).toContain("不是9:16");
  production.leave();
});

it("starts a new task for a clip after the former task has timed out", async () => {
  const { production, scenes } = await begin("雨。");
  const [scene] = scenes as [SceneModel];
  const shot = new ShotModel({ shotNumber: 1, selectedImageUrl: "/media/clips/city.jpg" });
  production.work.change((script) => changePart(script, scene.id, { shots: [shot] }));
  const wishes = wishesFor("clip", scenesOf(production)[0]!);
  const place = shotPlace("clip", scene.id, 1);
  // A task number appears once the server has accepted the clip, so the wait ends when the job has
  // truly begun.
  const taskOf = (each: Production) =>
    vi.waitUntil(() => each.jobs.get(place)?.taskNumber, PATIENCE);
  await server.setOutcome("endless");
  await production.ask(wishes);
  const endless = await taskOf(production);
  production.scope.end();

  // After a reload, the task's status is requested at once. The mocked answers never end the task.
  const sent = vi.spyOn(globalThis, "fetch").mockClear();
  sent.mockImplementation(async (url, options) =>
    String(url).includes(endless)
      ? Response.json({ data: { status: "processing" } })
      : fetchReally(url, options),
  );
  onTestFinished(() => void sent.mockReset());
  const reopened = await openProduction(production.work.script.id);
  // The clock may move only after the reopened production has asked for the old task, or the test
  // wouldn't show that it was resumed.
  await vi.waitUntil(
    () => sent.mock.calls.some(([url]) => String(url).includes(endless)),
    PATIENCE,
  );
  // Without fake timers, this changes the date alone. Real timers keep running, so the polling
  // goes on and notices the late hour.
  vi.setSystemTime(Date.now() + CLIP_LIMIT_MS);
  onTestFinished(() => void vi.useRealTimers());
  await settled(reopened);
  expect(reopened.failureAt(place)).toContain("等待超时");

  await server.setOutcome("endless");
  await reopened.ask(wishes);
  // Another number shows that the timed-out task was not picked up again.
  expect(await taskOf(reopened)).not.toBe(endless);

  await reopened.giveUp(place);
  expect(reopened.isMaking(place)).toBe(false);
  reopened.scope.end();
});

it("makes other clips beside one that hangs, after its batch was stopped", async () => {
  const { production, scenes } = await begin("雨。");
  const [scene] = scenes as [SceneModel];
  const selectedImageUrl = "/media/clips/city.jpg";
  const shots = [1, 2].map((shotNumber) => new ShotModel({ shotNumber, selectedImageUrl }));
  production.work.change((script) => changePart(script, scene.id, { shots }));
  const wishes = wishesFor("clip", scenesOf(production)[0]!);
  const taskOf = (each: Production, shotNumber: number) =>
    vi.waitUntil(
      () => each.jobs.get(shotPlace("clip", scene.id, shotNumber))?.taskNumber,
      PATIENCE,
    );
  await server.setOutcome("endless");
  await production.ask(wishes, NOTHING, batchOf("clip", 2));
  const endless = await taskOf(production, 1);
  // The first clip has a task and keeps running without a batch. The second still waited behind it
  // and is dropped.
  await production.stop("clip");

  await server.setOutcome("endless");
  // The first job is continued and joins the new batch. The second is created in a new lane, so it
  // doesn't wait behind the one that hangs.
  await production.ask(wishes, NOTHING, batchOf("clip", 2));
  await taskOf(production, 2);
  // The same task number means that the hanging clip was not ordered twice.
  expect(await taskOf(production, 1)).toBe(endless);
  expect(production.progressOf("clip")).toMatchObject({ done: 0, failed: 0, size: 2 });
  production.scope.end();
});

it("asks again if more would be lost than the person has agreed to", async () => {
  const { production, scenes } = await begin("雨。");
  const [scene] = scenes as [SceneModel];
  const { work } = production;
  // Replaces the scene's plan by one shot with the given pictures.
  const draw = (...generatedImages: string[]) =>
    work.change((script) =>
      changePart(script, scene.id, { shots: [new ShotModel({ shotNumber: 1, generatedImages })] }),
    );
  draw("/a.jpg");
  // The consent covers /a.jpg only. The next line adds /b.jpg, which a new plan would also remove.
  const agreed = lossesBetween(work.script, clearFor(work.script, plan(scene)));
  draw("/a.jpg", "/b.jpg");
  // Answers the further question with a no.
  const asked = vi.spyOn(work.gate, "opensFor").mockResolvedValue(false);
  await production.ask([plan(scene)], agreed);
  await settled(production);
  expect(asked).toHaveBeenCalledOnce();
  // After the refusal both pictures are still there, so nothing was cleared before the question.
  expect(scenesOf(production)[0]!.shots[0]!.generatedImages).toEqual(["/a.jpg", "/b.jpg"]);
  production.leave();
});
