/*
 * Runs the app's calls against a server set up with `hasOwnCalls: false` and checks what the app
 * makes of sparse, refused or missing answers. Some tests take the server's real answers; others
 * replace `fetch` for one answer, or through `hidePosts` for a whole test. Each test starts signed
 * in.
 */
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { decided } from "../api/testDecision";
import { isMe } from "../api/isMe";
import { useTestServer } from "../api/testServer";
import { PagedList } from "../kernel/PagedList";
import { ownProfile } from "../services/ownProfile";
import { fetchPostsByTagStream } from "./calls/feeds";
import { deletePosts } from "./calls/deletePosts";
import { getPostById } from "./calls/postById";
import { getCirclePosts, getOwnPosts } from "./calls/works";
import { createComment } from "./comments/commentApi";
import { lostPosts } from "./lostPosts";
import { likes, SOURCE, toggleLikePost } from "./marks/interactions";
import { isPublished, type Post } from "./Post";
import { PostOnShow } from "./PostOnShow";
import { createPost } from "./publish/createPost";
import { createPostOnce } from "./publish/createPostOnce";

const server = useTestServer({ hasOwnCalls: false });
beforeEach(() => server.signIn());
// Puts the real `fetch` back, so that no faked answer reaches the next test.
afterEach(() => vi.restoreAllMocks());

const somePost = async () => (await getCirclePosts("hot", 1)).items[0]!;

it("keeps a new like even if the server's answer doesn't mention it", async () => {
  const post = await somePost();
  // The post may already be liked when the test begins, so the expectations are relative to this
  // state.
  const wasOn = likes.isOn(post.id);
  const calls = vi.spyOn(globalThis, "fetch");
  expect(await toggleLikePost(post)).toBe(!wasOn);
  // A second request would switch the like back, so exactly one may be sent.
  expect(calls).toHaveBeenCalledOnce();
  calls.mockRestore();
  expect(likes.isOn(post.id)).toBe(!wasOn);
  expect((await getPostById(post.id)).isLiked).toBe(!wasOn);
});

it("knows a post under review by the list it comes from", async () => {
  const media = { contentType: "VIDEO", mediaUrls: ["/media/clips/city.mp4"] } as const;
  const work = { title: "夜色", description: "城市", scope: 2, isAi: 1, ...media } as const;
  await createPost(work, { once: decided() });
  const shown = new PostOnShow((await getOwnPosts(1, [0])).items[0]!);
  // Loading the post again must not wipe out the review state that came with the list.
  await shown.load();
  expect(isPublished(shown.post)).toBe(false);
});

it("keeps a post open for its author that the server opens for nobody yet, until it is deleted", async () => {
  const work = { title: "夜色", description: "加微信", scope: 2, isAi: 1 } as const;
  const media = { contentType: "VIDEO", mediaUrls: ["/media/clips/city.mp4"] } as const;
  const id = await createPost({ ...work, ...media }, { once: decided() });
  const refused = (await getOwnPosts(1, [2])).items.find((post) => post.id === id)!;
  const lost = vi.fn();
  const end = lostPosts.listen(lost);
  // From here on a look at the single post ends in 404, while the author's own list can still find
  // it.
  hidePosts(404);
  await new PostOnShow(refused).refresh();
  // The 404 alone doesn't prove the post lost, as it still stands in its author's list.
  expect(lost).not.toHaveBeenCalled();
  await deletePosts([id], decided());
  // Forgets any call that the deletion itself caused, so that the last expectation rests on the
  // refresh alone.
  lost.mockClear();
  await new PostOnShow(refused).refresh();
  expect(lost).toHaveBeenCalledWith(id);
  end();
});

it("loads further pages after one that is a post short", async () => {
  const circle = new PagedList<Post>((page) => getCirclePosts("hot", page, 5));
  for (let page = 1; page <= 3; page++) await circle.loadMore();
  // Three pages of five give at most 15 posts. If a first page of four were taken for the last
  // one, the list would stop at 4.
  expect(circle.items.length).toBeGreaterThan(8);
  expect(await fetchPostsByTagStream()).toMatchObject({ hasMore: true });
});

it("shows the writer's name on a comment just written, even if the server leaves it out", async () => {
  // The expected name comes from `ownProfile.current`, so the profile has to be loaded first.
  await ownProfile.refresh();
  const { id: postId, userId: postUserId } = await somePost();
  const written = { postId, postUserId, content: "雨声真好听", source: SOURCE.circle };
  const comment = await createComment(written, { eventName: "comment" }, crypto.randomUUID());
  const { id, name } = comment!.author;
  expect(name).toBe(ownProfile.current!.name);
  expect(isMe(id)).toBe(true);
});

it("says in Chinese that a post is gone", async () => {
  const reply = Response.json({ detail: "Not Found" }, { status: 404 });
  vi.spyOn(globalThis, "fetch").mockResolvedValueOnce(reply);
  // The server's own words are English, so the Chinese message must come from the app.
  await expect(getPostById("gone")).rejects.toThrow("帖子不存在或已删除");
});

it("keeps what a post showed where the newer answer has nothing, but takes its counts", async () => {
  const post = await somePost();
  // Starts at 5 likes, so that the 0 in the answer below shows as a change. An empty title or
  // author counts as nothing said, but a count of 0 is a real value.
  const shown = new PostOnShow({ ...post, likes: 5 });
  vi.spyOn(globalThis, "fetch").mockResolvedValueOnce(
    Response.json({ data: { post_id: post.id, title: "", user_info: {}, like_count: 0 } }),
  );
  await shown.load();
  const { title, author, videoUrl, contentType } = post;
  expect(shown.post).toMatchObject({ title, author: { name: author.name }, videoUrl, contentType });
  expect(shown.post.likes).toBe(0);
});

/** Answers a look at one post with `status`, and lists only approved posts, unless asked for others. */
function hidePosts(status: number) {
  // Taken before the spy replaces `fetch`; calling `fetch` inside the mock would call the mock
  // again without end.
  const send = fetch;
  vi.spyOn(globalThis, "fetch").mockImplementation(async (url, options) => {
    const path = String(url);
    if (path.endsWith("/newPost/info")) return Response.json({ success: false }, { status });
    if (!path.endsWith("/newPost/user/list")) return send(url, options);
    // The request's own fields come last and win: a body with `review_list` `[2]` keeps it, and
    // one without gets `[1]`.
    const body = JSON.stringify({ review_list: [1], ...JSON.parse(String(options!.body)) });
    return send(url, { ...options, body });
  });
}

// Even 200 stands for a failed look, because the faked body says `success: false`.
it.each([403, 404, 503, 200])(
  "takes a post for published even if a look at it ends in %i",
  async (status) => {
    hidePosts(status);
    const media = { contentType: "VIDEO", mediaUrls: ["/media/clips/city.mp4"] } as const;
    // The review refuses these words, so that only the author finds the post.
    const work = { title: "夜色", description: "加微信", scope: 2, isAi: 1, ...media } as const;
    // An id that isn't empty shows that the post was taken for published, whatever the look at it
    // gave.
    expect(await createPostOnce(work, { once: decided() }, Date.now())).not.toBe("");
  },
);
