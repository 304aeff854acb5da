import { beforeEach, expect, it, vi } from "vitest";
import { HttpString } from "../../api/HttpString";
import { pages } from "../../kernel/PageStack";
import { H5InviteUserCodeCache } from "../../saved/H5InviteUserCodeCache";
import { CustomSnackBar } from "../../ui/CustomSnackBar";
import { findLinkedPage } from "./findLinkedPage";
import { openAppLink } from "./openAppLink";

const VIDEO = {
  id: "42",
  contentType: "video",
  title: "潮汐来信",
  homeVideoCoverUrl: "https://m.test/c.jpg",
  imageUrl: "https://m.test/i.jpg",
  videoUrl: "https://m.test/v.m3u8",
  videoHlsUrl: "https://m.test/v.m3u8",
  createdAt: new Date("2026-01-02T03:04:05Z"),
};
const IMAGE = { id: "9", contentType: "image", title: "晚霞" };

vi.mock("../../posts/postById", () => ({
  async fetchPostById(id: string) {
    const post = [VIDEO, IMAGE].find((each) => each.id === id);
    if (!post) throw new Error("帖子不存在或已删除");
    return post;
  },
}));
const open = vi.spyOn(pages, "open").mockResolvedValue(undefined);
const reset = vi.spyOn(pages, "reset").mockReturnValue(undefined);
const dialog = vi.spyOn(pages, "openOverlay").mockResolvedValue(undefined);
const toast = vi.spyOn(CustomSnackBar, "showCenterToast");
const invite = vi.spyOn(H5InviteUserCodeCache, "setFromH5").mockResolvedValue(undefined);

HttpString.h5BaseUrl = "https://nimbo.test";
beforeEach(() => void vi.clearAllMocks());

const ACTIVITY = "/activity-webview?url=";

it("gives the video feed what it needs to begin", async () => {
  expect(await findLinkedPage("https://nimbo.test/post/42")).toEqual({
    location: "/drama?postId=42",
    args: {
      postId: "42",
      heroTag: "bridge_42",
      coverUrl: "https://m.test/c.jpg",
      home_video_url: "https://m.test/c.jpg",
      videoUrl: "https://m.test/v.m3u8",
      video_hls_url: "https://m.test/v.m3u8",
      title: "潮汐来信",
      publishedAt: null,
      createdAt: "2026-01-02T03:04:05.000Z",
      videoPosition: "deep_link",
    },
  });
});

it.each([
  ["nimbo://post/9", { location: "/post/9", args: { item: IMAGE, heroTag: "bridge_9" } }],
  [
    "/circle/post?post_id=42&type=1",
    {
      location: "/circle/post?post_id=42&type=1",
      args: { item: VIDEO, heroTag: "bridge_circle_42" },
    },
  ],
  ["nimbo://messages/likes?id=3", { location: "/messages/likes", args: { highlightId: "3" } }],
  ["/my/assets", { location: "/my/assets", args: { highlightId: null } }],
  ["/create", { location: "/create/drama" }],
  [
    "/my/review-fail?id=9",
    { location: "/my/profile", args: { publishLocate: { postId: "9", reviewState: 2 } } },
  ],
  ["/other-person-home?be_user_id=8", { location: "/other-person-home?userId=8" }],
  [
    `${ACTIVITY}https%3A%2F%2Fnimbo.test%2Fa`,
    { location: `${ACTIVITY}https%3A%2F%2Fnimbo.test%2Fa` },
  ],
])("leads from outside by %s", async (link, target) => {
  expect(await findLinkedPage(link)).toEqual(target);
});

it.each([
  "",
  "/setting",
  "/post/gone",
  "/circle/post?post_id=9&type=2",
  "/other-person-home",
  "javascript:alert(1)",
  `${ACTIVITY}javascript%3Aalert(1)`,
  `${ACTIVITY}https%3A%2F%2Fevil.test`,
])("leads nowhere from outside by %j", async (link) => {
  await expect(findLinkedPage(link)).rejects.toThrow();
});

it.each([
  ["/setting", "/setting"],
  ["nimbo://video/9", "/video/9"],
  ["/messages/fans?id=7", "/messages/fans", { highlightId: "7" }],
  ["/post/9", "/post/9", { item: IMAGE, heroTag: "app_link_9" }],
])("opens %s from the app's own pages", async (link, ...opened) => {
  expect(await openAppLink(link)).toBe(true);
  expect(open.mock.lastCall?.filter(Boolean)).toEqual(opened);
});

it("says what is wrong with a link on the app's own pages", async () => {
  expect(await openAppLink("https://elsewhere.test/post/9")).toBe(false);
  for (const link of ["/nope", "/post/gone"]) await openAppLink(link);
  expect(dialog).toHaveBeenCalledTimes(2);

  await openAppLink("/circle/post?user_code=A");
  expect(invite).toHaveBeenLastCalledWith("A");
  expect(toast).toHaveBeenLastCalledWith("缺少 post_id");
  await openAppLink("/circle/post?post_id=gone");
  expect(invite).toHaveBeenLastCalledWith("");
  expect(toast).toHaveBeenLastCalledWith("帖子不存在或已删除");
  expect(open).not.toHaveBeenCalled();
});

it("shows a refused work in its list on the my tab", async () => {
  await openAppLink("/my/review-fail?id=9");
  const tabArguments = { publishLocate: { postId: "9", reviewState: 2 } };
  expect(reset).toHaveBeenCalledWith("/home", { selectedIndex: 4, tabArguments });
});
