/*
 * Checks the list of a person's works, their deletion, the choice of a cover picture and the
 * publishing of an episode. The person is signed in once for all tests, so a test that switches to
 * somebody else has to switch back.
 */
import { beforeAll, expect, it } from "vitest";
import { environment } from "./environment";
import { RecordReader } from "../kernel/RecordReader";
import { deleteAsset, getUserAssets, readUserAsset } from "./assets";
import { decided } from "./testDecision";
import { useTestServer } from "./testServer";
import { generateVideoCover, publishVideoToPlatform } from "./videoPublish";

const server = useTestServer();
beforeAll(() => server.signIn());

it("lists the person's works, and deletes only theirs", async () => {
  const [asset, ...others] = (await getUserAssets(1)).items;
  await server.signIn(1);
  // The call resolves although the work belongs to another person, so only the owner's list can
  // show that nothing was deleted.
  await deleteAsset(asset!.id, decided());
  await server.signIn();
  expect((await getUserAssets(1)).items).toEqual([asset, ...others]);
  // Kept in a variable because the repeat below must carry the same decision.
  const once = decided();
  await deleteAsset(asset!.id, once);
  expect((await getUserAssets(1)).items).toEqual(others);
  // After a lost answer, the app repeats the call with the same key.
  await deleteAsset(asset!.id, once);
});

it("takes a first frame for a missing cover", () => {
  const generation_params = { task_param: { image_url: { first_frame: "frame" } } };
  const source = { asset_type: "video", asset_url: "film", thumbnail_url: "", generation_params };
  // The empty thumbnail is skipped for the first frame, and "film" is not used because it comes
  // last.
  expect(readUserAsset(new RecordReader(source)).displayUrl).toBe("frame");
});

it("publishes an episode, with a cover from its video", async () => {
  const video = {
    episodeId: "episode-1",
    title: "第一集",
    description: "",
    tags: ["短剧"],
    category: "剧情",
    isPublic: true,
    videoUrl: "/media/clips/city.mp4",
  };
  const coverUrl = await generateVideoCover(video.videoUrl);
  // The cover has the video's path with another ending, and the relative path has become a full
  // address.
  expect(coverUrl).toBe(`${environment.apiRootUrl}/media/clips/city.jpg`);
  await publishVideoToPlatform({ ...video, coverUrl }, decided());
  // Needs a decision of its own, since the one above already stands for a finished publication.
  const untitled = publishVideoToPlatform({ ...video, coverUrl, title: "" }, decided());
  await expect(untitled).rejects.toThrow("请填写完整");
});
