/*
 * Runs productions against the test server, from the order to the finished shots and pictures.
 * Each test has a script saved by `begin`, orders wishes, and lets `settled` wait until nothing is
 * open any more. What was made is then read from the production's own script, and in the second
 * test also from the server's list of assets.
 */
import { beforeEach, expect, it, vi } from "vitest";
import { getUserAssets } from "../../../api/assets";
import { EpisodeModel } from "../../../api/scripts/EpisodeModel";
import { SceneModel } from "../../../api/scripts/SceneModel";
import { useTestServer } from "../../../api/testServer";
import { openScript } from "../../../scripts/openScript";
import type { Wish } from "./Order";
import { openProduction } from "./openProduction";
import type { Production } from "./Production";

const server = useTestServer({ samples: "people" });
beforeEach(() => server.signIn());

/** Painting takes a while, and much longer on a busy machine. */
vi.setConfig({ testTimeout: 120_000 });
/**
 * Shorter than the test's own limit, so that a wait in vain ends with the failed expectation and
 * not with a bare timeout.
 */
const PATIENCE = { timeout: 100_000, interval: 50 };

/** Opens a saved script with one scene for each description. */
async function begin(...descriptions: string[]) {
  // The production is opened by the script's id alone, so the scenes have to be saved before. This
  // work ends first, since the production brings its own.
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
 * An order that succeeds is removed, and one that fails stays with its failure. So this also holds
 * for an empty map, and tests have to check separately which of the two it was.
 */
const settled = (production: Production) =>
  vi.waitFor(
    () => expect([...production.orders.values()].every(({ failure }) => failure)).toBe(true),
    PATIENCE,
  );
const scenesOf = ({ work }: Production) => work.script.episodes[0]!.scenes;
const plan = ({ id }: SceneModel): Wish => ({ kind: "shots", sceneId: id });

it("goes on with a batch after a failure, and says how far it is", async () => {
  const { production, scenes } = await begin("雨。", "演示失败", "雪。");
  const batch = { id: "shots", title: "", size: 3, success: "", partly: "" };
  await production.order(scenes.map(plan), batch);
  expect(production.progressOf("shots")).toMatchObject({ done: 0, failed: 0, size: 3 });

  // The second scene fails, yet the third gets its shots: a failure ends one order, not the lane
  // its batch shares. With no order open, there is no progress either, though the failed order is
  // still kept.
  await settled(production);
  expect(production.progressOf("shots")).toBeUndefined();
  expect(scenesOf(production).map(({ shots }) => shots.length > 0)).toEqual([true, false, true]);
  expect(production.failureAt(`shots ${scenes[1]!.id}`)).toContain("失败");
  production.leave();
});

it("pays once for a picture, through taps, a lost answer and a reload", async () => {
  const { production, scenes } = await begin("雨。");
  // A picture is put into an existing shot, so the scene needs its shots first.
  await production.order([plan(scenes[0]!)]);
  await settled(production);
  const before = (await getUserAssets(1, "image")).items.length;

  const request = { sceneId: scenes[0]!.id, shotNumber: 1, visualDescription: "雨", ratio: "1:1" };
  const wish: Wish = { kind: "picture", request };
  await server.fail({ path: "/api/v1/ai/shot/generate-images", lose_answer: true });
  // Both taps wish for the same place, so the book keeps a single order.
  await Promise.all([production.order([wish]), production.order([wish])]);
  expect(production.orders.size).toBe(1);
  // As if the app were closed: nothing goes on here.
  production.scope.end();

  const reopened = await openProduction(production.work.script.id);
  expect(reopened).not.toBe(production);
  await settled(reopened);
  // `settled` would accept a failed order too. Only an empty book shows that the picture arrived.
  expect(reopened.orders.size).toBe(0);
  expect(scenesOf(reopened)[0]!.shots[0]!.generatedImages).toHaveLength(3);
  // One request brings three pictures. Had the repeated request been taken for a new one, there
  // would be six.
  expect((await getUserAssets(1, "image")).items.length - before).toBe(3);
  reopened.leave();
});
