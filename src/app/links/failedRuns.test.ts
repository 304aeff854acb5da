/*
 * Orders pictures and clips that fail on the test server, and follows the resulting notices to the
 * pages that their links open. The first test covers the image form, which gets the words of the
 * failed run back unless it still keeps them itself. The second tells apart failures that lead to
 * a notice and those that do not.
 */
import { beforeEach, expect, it, vi } from "vitest";
import { generateImage } from "../../api/generation";
import { getGlobalMessageList } from "../../api/messages";
import { MESSAGE_TYPES } from "../../api/MessageApiRecord";
import { session } from "../../api/Session";
import { generateShotVideo, generateUniversalImage } from "../../api/shots";
import { decided } from "../../api/testDecision";
import { useTestServer } from "../../api/testServer";
import { unsentWords } from "../../saved/unsentWords";
import { GStorage } from "../../storage/GStorage";
import { findTarget } from "./findTarget";

const server = useTestServer({ samples: "people" });
beforeEach(() => server.signIn());

const SIZE = { width: 64, height: 64 };
const IMAGE = { ...SIZE, model: "qingcao-image", taskCount: 1, watermark: true };

/**
 * Sets the outcome before ordering, and gives the task number of the run.
 */
async function order(prompt: string, outcome: "failed" | "empty") {
  await server.setOutcome(outcome);
  return generateImage({ ...IMAGE, prompt, referenceImageUrls: [] }, decided());
}

async function notices() {
  const { items } = await getGlobalMessageList([MESSAGE_TYPES.system], 1);
  return items.filter(({ title }) => title.endsWith("生成失败"));
}

it("opens the form with the words of the failed run that a notice is about", async () => {
  await order("海", "failed");
  const run = { taskNumber: await order("山", "empty") };
  await vi.waitFor(async () => expect(await notices()).toHaveLength(2));
  // The newest notice comes first, so the run for 山 stands before the one for 海.
  const [second, first] = (await notices()).map(({ linkUrl }) => linkUrl);
  const location = "/create/image-gen";
  const args = { recipe: expect.objectContaining({ prompt: "海" }) };
  expect(await findTarget(first!, "outside")).toMatchObject({ location, args });

  // Saves a form that names the second run as its own. The link then opens the form without a
  // recipe, so that the saved content is not replaced.
  const key = `${unsentWords.folderOf(session.ownerId)}form/image`;
  await GStorage.localCache.put(key, { content: {}, run });
  expect(await findTarget(second!, "app")).toEqual({ location, args: {} });
});

it("sends a notice for a failed picture from a form, but not for a failed clip in a script", async () => {
  const before = (await notices()).length;
  await server.setOutcome("failed");
  const place = { sceneId: "1", shotNumber: 1, ratio: "9:16" };
  await generateShotVideo({ ...place, selectedImageUrl: "/media/clips/city.jpg" }, "clip");
  await server.setOutcome("failed");
  const picture = generateUniversalImage({ ...SIZE, prompt: "水彩", count: 1 }, "picture");
  await expect(picture).rejects.toThrow("生成失败");
  const [latest, ...others] = await notices();
  // Two failures have added one notice, so the clip has added none.
  expect(others).toHaveLength(before);
  expect(latest).toMatchObject({ details: "未消耗积分，可以修改描述后再试：水彩" });
  // The link leads back to the page of the form, which findTarget opens as it is.
  expect(latest!.linkUrl).toMatch(/^\/scene-painting\?/);
});
