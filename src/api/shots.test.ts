/*
 * Follows pictures and videos from the request to what the server keeps of them. The first tests
 * save a small script of their own and read it back after each step, the others make media without
 * a script or read replies directly. Videos are made as tasks, so their tests poll for the end.
 * The sign-in happens once and is shared, so a test that changes the person has to change back.
 */
import { beforeAll, expect, it, vi } from "vitest";
import { RecordReader } from "../kernel/RecordReader";
import { getUserAssets } from "./assets";
import { request } from "./request";
import { EpisodeModel } from "./scripts/EpisodeModel";
import { unsavedScript } from "./scripts/projects";
import { saveScript } from "./scripts/saveScript";
import { SceneModel } from "./scripts/SceneModel";
import { ScriptModel } from "./scripts/ScriptModel";
import { ShotModel } from "./scripts/ShotModel";
import {
  concatVideos,
  generateShotImages,
  generateShotVideo,
  generateUniversalImage,
  generateUniversalVideo,
  getTaskStatus,
  saveSelectedImage,
} from "./shots";
import { readImages } from "./tasks";
import { plainFile } from "./testPlainFile";
import { useTestServer } from "./testServer";

const server = useTestServer({ samples: "people" });
beforeAll(() => server.signIn());

// Longer than the 200 seconds that finished may wait, so a stuck task fails in the waiting and not
// by the limit of the test.
vi.setConfig({ testTimeout: 300_000 });
const film = { prompt: "远山", duration: 5, resolution: "480p", ratio: "16:9" };
const newKey = () => crypto.randomUUID();

/**
 * Asks again as long as the callback gives false, then returns the task itself. A failed task
 * counts as finished too, so callers check the status or the result.
 */
const finished = (taskId: string) =>
  vi.waitUntil(
    async () => {
      const task = await getTaskStatus(taskId);
      return task.status !== "processing" && task;
    },
    { timeout: 200_000 },
  );

/**
 * The second of two shots is the one under test, so a result stored with the first shot would be
 * noticed. The function full gives the server's raw records, which lets the tests check the stored
 * field names.
 */
async function addScript() {
  const [id, episodeId, sceneId] = [newKey(), newKey(), newKey()];
  const shots = [new ShotModel({ shotNumber: 1 }), new ShotModel({ shotNumber: 2 })];
  const episode = { id: episodeId, scenes: [new SceneModel({ id: sceneId, shots })] };
  const script = new ScriptModel({ id, episodes: [new EpisodeModel(episode)] });
  await saveScript(script, unsavedScript(id), newKey());
  const full = async () => {
    const project = new RecordReader(await request("GET", `/api/v1/projects/${id}/full`));
    const [kept] = project.list("episodes", (each) => each);
    const [scene] = kept!.list("scenes", (each) => each);
    return { episode: kept!.source, shot: scene!.list("shots", (each) => each.source)[1] };
  };
  return { episodeId, place: { sceneId, shotNumber: 2 }, full };
}

it("takes a shot from the picture to the finished episode, all kept in the script", async () => {
  const { episodeId, place, full } = await addScript();
  const faces = ["/faces/lin.jpg", "/faces/chen.jpg"];
  const look = { visualDescription: "她在窗边读信", ratio: "9:16", referenceImageUrls: faces };
  const { urls } = await generateShotImages({ ...place, ...look }, newKey());
  expect((await full()).shot).toMatchObject({ generated_images: urls });
  const [made] = (await getUserAssets(1, "image")).items;
  expect(made?.generationParams?.raw).toMatchObject({ image_url: faces });
  // Chooses the second picture, so that a server which simply took the first would not pass.
  await saveSelectedImage(place.sceneId, place.shotNumber, urls[1]!);

  const job = { ...place, selectedImageUrl: urls[1]!, ratio: "9:16" };
  const { taskId } = await generateShotVideo(job, newKey());
  const resultUrl = (await finished(taskId!)).resultUrl!;
  expect((await full()).shot).toMatchObject({
    selected_image_url: urls[1],
    generated_video_url: resultUrl,
  });

  // The same video twice is enough to join, since at least two entries are needed. A single one is
  // refused.
  const joined = await concatVideos([resultUrl, resultUrl], episodeId);
  expect((await full()).episode).toMatchObject({ final_video_url: joined });
  await expect(concatVideos([resultUrl], episodeId)).rejects.toThrow("至少需要2个视频");
});

it("leaves the scripts of others alone", async () => {
  const { place } = await addScript();
  // The other person gets the same answer as for a scene that doesn't exist.
  await server.signIn(1);
  const job = { ...place, visualDescription: "别人的镜头", ratio: "1:1" };
  await expect(generateShotImages(job, newKey())).rejects.toThrow("场景不存在");
  await server.signIn();
});

it("makes pictures in one step, and videos as a task", async () => {
  const size = { width: 256, height: 256, count: 2 };
  const photo = {
    prompt: "海边合影",
    ...size,
    pictures: [plainFile(new Uint8Array(3e6), "photo.jpg")],
  };
  expect((await generateUniversalImage(photo, newKey())).urls).toHaveLength(2);
  // A failure shows in two ways. The picture request itself is rejected, while the video request
  // still gives a task id and only the task's status tells of the failure.
  await server.setOutcome("failed");
  await expect(generateUniversalImage(photo, newKey())).rejects.toThrow("生成失败");
  await server.setOutcome("failed");
  const { taskId } = await generateUniversalVideo(film, newKey());
  expect((await finished(taskId!)).status).toBe("failed");
});

// A picture may be a plain text or an object with a url. Empty texts and the word "null" are
// dropped, and the rest keep their order.
it.each([
  [{ image: "b" }, ["b"]],
  [{ images: [{ url: "a" }, "", "null", "c"] }, ["a", "c"]],
])("finds the pictures in %j", (reply, urls) => {
  expect(readImages(new RecordReader(reply))).toEqual(urls);
});
