/*
 * These tests run `MyController` against the test server and check its lists of works after likes,
 * deletions and review messages. The dialogs and toasts are replaced, so a deletion goes ahead
 * unasked and its outcome is read from the toast. Each test gets a newly opened controller, whose
 * scope is ended afterwards.
 */
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { decided } from "../../../api/testDecision";
import { useTestServer } from "../../../api/testServer";
import { deletePosts } from "../../../posts/calls/deletePosts";
import { getCirclePosts } from "../../../posts/calls/works";
import { likes, toggleLikePost } from "../../../posts/marks/interactions";
import type { Post } from "../../../posts/Post";
import { CustomSnackBar } from "../../../ui/CustomSnackBar";
import { MyController } from "./MyController";

// There is no browser window here, and a bare `EventTarget` is enough to add listeners to.
vi.stubGlobal("window", new EventTarget());
vi.mock("../../../ui/confirm", () => ({ confirm: async () => true }));
// The inner function is the one that callers use to end the loading display.
vi.mock("../../../ui/showLoading", () => ({ showLoading: () => () => {} }));
const toast = vi.spyOn(CustomSnackBar, "showCenterToast").mockReturnValue();

const server = useTestServer();
let my: MyController;

beforeEach(async () => {
  await server.signIn(0);
  my = new MyController();
  my.onOpen();
});
afterEach(() => my.scope.end());

const idsIn = (name: keyof MyController["lists"]) => my.lists[name].posts.items.map(({ id }) => id);
/**
 * Passes the post's own like state and number along, since the count is worked out from them and
 * the user's latest like.
 */
const likesOf = ({ id, isLiked, likes: count }: Post) => likes.count(id, isLiked, count);

it("puts a post that was just liked first in the liked list, and keeps its count after a reload", async () => {
  // Loaded before the like, so the post must be put into an existing list.
  await my.lists.liked.show();
  const { items } = await getCirclePosts("hot", 1);
  const post = items.find(({ isLiked }) => !isLiked)!;
  const liked = () => my.lists.liked.posts.items[0]!;

  await toggleLikePost(post);
  expect(liked().id).toBe(post.id);
  expect(likesOf(liked())).toBe(post.likes + 1);
  // The reloaded post may already include the new like, which must not count twice: 5 likes become
  // 6 and stay 6.
  await my.lists.liked.reload();
  expect(liked().id).toBe(post.id);
  expect(likesOf(liked())).toBe(post.likes + 1);
});

it("deletes the selected works, even if another device has already deleted some of them", async () => {
  const { published } = my.lists;
  await published.show();
  const [first, second, third] = published.posts.items;
  my.selection.start();
  for (const post of [first!, second!]) my.selection.toggle(post);

  await server.fail({ path: "/api/v1/newPost/remove", status: 500, times: 2 });
  await my.deleteSelected();
  expect(toast).toHaveBeenLastCalledWith(expect.stringMatching(/^删除失败: /));
  // The selection outlasts a failed deletion, so the user can try again.
  expect(my.selection.items).toEqual([first, second]);

  // Deletes the first work without the controller, as another device would.
  await deletePosts([first!.id], decided());
  my.selection.toggle(first!);
  await my.deleteSelected();
  expect(toast).toHaveBeenLastCalledWith("删除成功");
  expect(idsIn("published")[0]).toBe(third!.id);
  // The third work must lead the list both before and after the server is asked again.
  await published.reload();
  expect(idsIn("published")[0]).toBe(third!.id);
});

it.each([
  ["published", 0],
  ["refused", 2],
])("opens the list of %s works for a message about a review", async (stage, reviewState) => {
  // Starts on another tab and stage, so that `locate` has to change both. The blanks around the id
  // must go as well.
  my.selectTab("history");
  my.selectStage("drafts");
  my.locate({ postId: " 7 ", reviewState });
  expect(my).toMatchObject({ tab: "works", stage, pointedOutId: "7" });
});
