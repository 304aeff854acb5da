/*
 * Follows links to their targets, from outside through findTarget and from the app's own pages
 * through openAppLink. The post call and the page stack are stubbed, so the tests see what would
 * be opened without opening it. From outside, a thrown error and an undefined target both count as
 * leading nowhere. Inside the app they become a toast or a dialog, and the tests check which.
 */
import { beforeEach, expect, it, vi } from "vitest";
import { environment } from "../../api/environment";
import { pages } from "../../kernel/PageStack";
import { inviteCode } from "../../saved/inviteCode";
import { CustomSnackBar } from "../../ui/CustomSnackBar";
import { findTarget } from "./findTarget";
import { openAppLink } from "./openAppLink";
import { routeInLink } from "./routeInLink";

/**
 * One video with a stream and one image without, so that the id in a link decides which kind of
 * page it leads to.
 */
const VIDEO = { id: "42", contentType: "VIDEO", videoHlsUrl: "https://m.test/v.m3u8" };
const IMAGE = { id: "9", contentType: "IMAGE", title: "晚霞" };

// Ids other than 42 and 9 are rejected, like those of deleted posts.
vi.mock("../../posts/calls/postById", () => ({
  async getPostById(id: string) {
    const post = [VIDEO, IMAGE].find((each) => each.id === id);
    if (!post) throw new Error("帖子不存在或已删除");
    return post;
  },
}));
const open = vi.spyOn(pages, "open").mockResolvedValue(undefined);
const reset = vi.spyOn(pages, "reset").mockReturnValue(undefined);
const dialog = vi.spyOn(pages, "openOverlay").mockResolvedValue(undefined);
/**
 * Watched but not stubbed, so the real toast code runs.
 */
const toast = vi.spyOn(CustomSnackBar, "showCenterToast");
const invite = vi.spyOn(inviteCode, "keep").mockResolvedValue(undefined);

environment.h5BaseUrl = "https://nimbo.test";
// Forgets the recorded calls but keeps the stubbed results above.
beforeEach(() => void vi.clearAllMocks());

/**
 * A link without a route becomes "", which matches no finder.
 */
const fromOutside = (link: string) => findTarget(routeInLink(link) ?? "", "outside");

const ACTIVITY = "/activity-webview?url=";

// The activity row shows that one level of encoding is removed: "%252Fb" in the link is "%2Fb" in
// the url given to the page, so the query of the inner address stays whole.
it.each([
  ["https://nimbo.test/post/42", { location: "/drama?postId=42", args: { post: VIDEO } }],
  ["nimbo://post/9", { location: "/post/9", args: { post: IMAGE, isPlain: true } }],
  [
    "/post/9?template=1",
    { location: "/post/9?template=1", args: { post: IMAGE, isPlain: true, isTemplate: true } },
  ],
  [
    "/circle/post?post_id=42&type=1",
    { location: "/circle/post?post_id=42&type=1", args: { post: VIDEO, isFromCircle: true } },
  ],
  [
    "/post/9?comment_id=7",
    { location: "/post/9", args: { post: IMAGE, isPlain: true, comments: { highlightedId: "7" } } },
  ],
  [
    "/circle/post?postId=42&commentId=8&parent_comment_id=7",
    {
      location: "/drama?postId=42",
      args: {
        post: VIDEO,
        isFromCircle: true,
        comments: { pinned: { rootId: "7", replyId: "8" } },
      },
    },
  ],
  ["nimbo://messages/likes?id=3", { location: "/messages/likes", args: { highlightId: "3" } }],
  ["/my/assets", { location: "/my/assets", args: { highlightId: null } }],
  ["/create", { location: "/create/drama" }],
  ["https://nimbo.test/support", { location: "/support" }],
  [
    "/my/review-fail?id=9",
    { location: "/my/profile", args: { publishLocate: { postId: "9", reviewState: 2 } } },
  ],
  ["/other-person-home?be_user_id=8", { location: "/other-person-home?userId=8" }],
  [
    `${ACTIVITY}https%3A%2F%2Fnimbo.test%2Fa%3Fnext%3D%252Fb%253Fc%253D1&title=春节`,
    {
      location: `${ACTIVITY}https%3A%2F%2Fnimbo.test%2Fa%3Fnext%3D%252Fb%253Fc%253D1`,
      args: { url: "https://nimbo.test/a?next=%2Fb%3Fc%3D1", title: "春节" },
    },
  ],
])("leads from outside by %s", async (link, target) => {
  expect(await fromOutside(link)).toEqual(target);
});

// The rows fail at different stages. "javascript:alert(1)" gives no route, "/setting" is in the
// app's table alone, and image 9 cannot be played as type=2 demands.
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
  expect(await fromOutside(link).catch(() => undefined)).toBeUndefined();
});

it.each([
  ["/setting", "/setting"],
  ["nimbo://video/9", "/video/9"],
  ["/messages/fans?id=7", "/messages/fans", { highlightId: "7" }],
  ["/post/9", "/post/9", { post: IMAGE, isPlain: true }],
])("opens %s from the app's own pages", async (link, ...opened) => {
  expect(await openAppLink(link)).toBe(true);
  // Leaves out undefined arguments, so that the rows without any can match.
  expect(open.mock.lastCall?.filter(Boolean)).toEqual(opened);
});

it("opens nothing if the user has left the page before the link was resolved", async () => {
  // An object that is not the top page stands for the page the link was on. The result is still
  // true, since the link itself was understood.
  const formerPage = Object.create(null);
  expect(await openAppLink("/post/9", formerPage)).toBe(true);
  expect(open).not.toHaveBeenCalled();
});

it("says what is wrong with a link on the app's own pages", async () => {
  expect(await openAppLink("https://elsewhere.test/post/9")).toBe(false);
  for (const link of ["/nope", "/post/gone", `${ACTIVITY}https%3A%2F%2Fevil.test`])
    await openAppLink(link);
  // The unknown path, the missing post under "/post/" and the refused activity page get one dialog
  // each. The foreign link before them gets none, as it has no route.
  expect(dialog).toHaveBeenCalledTimes(3);

  await openAppLink("/circle/post?user_code=A");
  // The code is kept although the link then fails for lack of a post id.
  expect(invite).toHaveBeenLastCalledWith("A");
  expect(toast).toHaveBeenLastCalledWith("缺少 post_id");
  await openAppLink("/circle/post?post_id=gone");
  // This link carries no code, and on a circle post that clears the stored one.
  expect(invite).toHaveBeenLastCalledWith("");
  expect(toast).toHaveBeenLastCalledWith("帖子不存在或已删除");
  expect(open).not.toHaveBeenCalled();
});

it("shows a rejected post in its list on the tab 我的", async () => {
  await openAppLink("/my/review-fail?id=9");
  const tabArguments = { publishLocate: { postId: "9", reviewState: 2 } };
  expect(reset).toHaveBeenCalledWith("/home", { selectedIndex: 4, tabArguments });
});

it("opens the home page above a page where the user has begun something", async () => {
  // The user agrees to go to the home page.
  dialog.mockResolvedValueOnce(true);
  vi.spyOn(pages, "isBegun").mockReturnValueOnce(true);
  await openAppLink("/nope");
  // openAppLink does not wait for the dialog, so the home page may open after it has returned.
  await vi.waitFor(() => expect(open).toHaveBeenCalledWith("/home", { selectedIndex: 0 }));
  expect(reset).not.toHaveBeenCalled();
});
