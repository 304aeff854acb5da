import { beforeAll, expect, it } from "vitest";
import { HttpString } from "./HttpString";
import { PagedList } from "../kernel/PagedList";
import { RecordReader } from "../kernel/RecordReader";
import { deleteAsset, getUserAssets, readUserAsset } from "./assets";
import { getPostsTemplateList, readPostTemplate } from "./templates";
import { useTestServer } from "./testServer";
import { generateVideoCover, publishVideoToPlatform } from "./videoPublish";

const server = useTestServer();
beforeAll(() => server.signIn());

it("lists the person's works, and deletes only theirs", async () => {
  const [asset, ...others] = (await getUserAssets(1)).items;
  await server.signIn(1);
  await expect(deleteAsset(asset!.id)).rejects.toThrow("素材不存在");
  await server.signIn();
  await deleteAsset(asset!.id);
  expect((await getUserAssets(1)).items).toEqual(others);
});

it("takes a first frame for a missing cover", () => {
  const generation_params = { task_param: { image_url: { first_frame: "frame" } } };
  const source = { asset_type: "video", asset_url: "film", thumbnail_url: "", generation_params };
  expect(readUserAsset(new RecordReader(source)).displayUrl).toBe("frame");
});

it("pages through templates of one kind or both", async () => {
  const templates = new PagedList(
    (page) => getPostsTemplateList(page),
    ({ postId }) => postId,
  );
  await templates.refresh();
  expect(templates.items).toHaveLength(10);
  await templates.loadMore();
  expect(templates.canLoadMore).toBe(false);
  const videos = await getPostsTemplateList(1, ["VIDEO"]);
  expect(videos.items).toEqual(templates.items.filter((each) => each.contentType === "VIDEO"));

  await server.fail({ path: "/api/v1/newPost/template/list", status: 500 });
  await templates.refresh();
  expect(templates.hasFailed).toBe(true);
});

it.each([
  [
    ["a", "b"],
    ["a", "b"],
  ],
  ['["a","b"]', ["a", "b"]],
  ["https://host/a.mp4", ["https://host/a.mp4"]],
  ["", []],
])("reads a template's media given as %j", (video_url, expected) => {
  expect(readPostTemplate(new RecordReader({ video_url })).mediaUrls).toEqual(expected);
});

it("publishes an episode, with a cover from its video", async () => {
  const video = {
    episodeId: "episode-1",
    title: "第一集",
    description: "",
    tags: ["短剧"],
    category: "剧情",
    isPublic: true,
    videoUrl: "/media/joined/city-lanterns.mp4",
  };
  const coverUrl = await generateVideoCover(video.videoUrl);
  expect(coverUrl).toBe(`${HttpString.apiRootUrl}/media/clips/city.jpg`);
  await publishVideoToPlatform({ ...video, coverUrl }, crypto.randomUUID());
  const untitled = publishVideoToPlatform({ ...video, coverUrl, title: "" }, crypto.randomUUID());
  await expect(untitled).rejects.toThrow("请填写完整");
});
