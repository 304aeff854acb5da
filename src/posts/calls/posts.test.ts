/*
 * Runs the calls for posts against the test server and checks what people would notice: feeds
 * without gaps, posts loaded anew after a change, marks that belong to one person, and lists that
 * survive a broken or hidden entry. Tests start signed in as person 0, and those that need a
 * certain post publish it themselves. Where the exact reply matters, `fetch` is replaced for one
 * call.
 */
import { beforeEach, describe, expect, it, vi } from "vitest";
import { ApiError } from "../../api/ApiError";
import { session } from "../../api/Session";
import { decided } from "../../api/testDecision";
import { useTestServer } from "../../api/testServer";
import { type Page, PagedList } from "../../kernel/PagedList";
import { createPost } from "../publish/createPost";
import { deletePosts } from "./deletePosts";
import { fetchPostsByTagStream } from "./feeds";
import {
  fetchUserLikedPosts,
  fetchUserViewHistoryPostsPage,
  getCirclePosts,
  getOwnPosts,
} from "./works";
import { favorites, likes, toggleFavoritePost, toggleLikePost } from "../marks/interactions";
import { lostPosts } from "../lostPosts";
import { getPostById } from "./postById";
import { reportPost } from "../reportedPosts";
import { searchPostsNew } from "./search";
import { getTagList } from "./tags";
import { getPostsTemplateList } from "./templates";
import { addUserViewRecord } from "./viewRecords";
import { isVideo, type Post } from "../Post";

const server = useTestServer();
const INFO = "/api/v1/newPost/info";

beforeEach(() => server.signIn(0));

/**
 * The default is worked out anew per call, so each publication is a decision of its own unless a
 * test passes one.
 */
async function publish(title: string, once = decided()): Promise<string> {
  server.pass(1);
  const media = { contentType: "VIDEO", mediaUrls: ["/media/clips/city.mp4"] } as const;
  return createPost({ title, description: "正文", scope: 2, isAi: 1, ...media }, { once });
}

const newest = () => new PagedList<Post>((page) => getCirclePosts("published_at desc", page));
const firstId = async (page: Promise<Page<Post>>) => (await page).items[0]?.id;

describe("a feed", () => {
  it("has neither repeats nor gaps while posts arrive", async () => {
    const ids: string[] = [];
    // `unshift` puts the newest first, the order in which the feed gives them.
    for (let index = 0; index < 45; index++) ids.unshift(await publish(`第${index}个`));
    const feed = newest();
    await feed.refresh();
    for (let page = 0; page < 2; page++) {
      // Each arrival pushes the older posts one place down on the server, so the next page
      // overlaps with what the feed already has.
      await publish("新来的");
      await feed.loadMore();
    }
    expect(feed.items.slice(0, 45).map(({ id }) => id)).toEqual(ids);
  });

  it("removes a reported post, also after a refresh", async () => {
    const id = await publish("广告");
    const feed = newest();
    await feed.refresh();
    const stop = lostPosts.listen((lost) => feed.remove(lost));
    // The report fails, yet the post must vanish: hiding it on this phone doesn't depend on the
    // server's answer.
    await server.fail({ path: "/api/v1/newPost/report", status: 500, times: 1 });
    await expect(reportPost(id, "其他违规", "")).rejects.toThrow(ApiError);
    stop();

    const isListed = () => feed.items.some((item) => item.id === id);
    expect(isListed()).toBe(false);
    // The listener is off by now, so this shows that loading itself leaves the post out.
    await feed.refresh();
    expect(isListed()).toBe(false);
    await expect(getPostById(id)).rejects.toThrow("帖子不存在或已删除");
  });

  it("of hot posts never ends", async () => {
    // The person is signed in, so this page comes from a request and not from the prefetched
    // posts.
    const page = await fetchPostsByTagStream();
    expect(page.items.length).toBeGreaterThan(0);
    expect(page.hasMore).toBe(true);
  });
});

describe("a post", () => {
  it("is published once, though asked twice", async () => {
    const [first, second] = [
      await publish("夜色", decided("key")),
      await publish("夜色", decided("key")),
    ];
    // The same key stands for the same decision, so the second call must give the id of the post
    // that already exists.
    expect(second).toBe(first);
  });

  it("is fetched once for all who ask, and anew after a change", async () => {
    const id = await publish("夜色");
    const asked = vi.spyOn(globalThis, "fetch");
    // The second call starts while the first is under way and shares its promise in `postById`,
    // hence one request and the identical object.
    const [first, second] = await Promise.all([getPostById(id), getPostById(id)]);
    expect(second).toBe(first);
    expect(asked).toHaveBeenCalledOnce();
    asked.mockRestore();

    // A like makes `postById` forget the post; otherwise the next call would reuse the copy that
    // it keeps for 5 seconds, without the like.
    await toggleLikePost(first);
    expect(await getPostById(id)).toMatchObject({ isLiked: true, likes: 1 });
  });

  it("that could not be fetched is asked for again", async () => {
    const id = await publish("夜色");
    await server.fail({ path: INFO, status: 500, times: 1 });
    await expect(getPostById(id)).rejects.toThrow(ApiError);
    // A failed load leaves the cache at once, or this call would get the same rejection again.
    expect((await getPostById(id)).title).toBe("夜色");
  });

  it("is its author's to delete", async () => {
    const id = await publish("夜色");
    await server.signIn(1);
    // Person 1 isn't the author and gets a 403; the post must still open afterwards.
    await expect(deletePosts([id], decided())).rejects.toMatchObject({ status: 403 });
    expect((await getPostById(id)).title).toBe("夜色");
    await server.signIn(0);
    await deletePosts([id], decided());
    // Deleting also drops the cached copy, so this asks the server and meets its 404.
    await expect(getPostById(id)).rejects.toMatchObject({ status: 404 });
  });

  it("that was deleted disappears from all lists when somebody likes it", async () => {
    const post = await getPostById(await publish("夜色"));
    await deletePosts([post.id], decided());
    const lost = vi.fn();
    // Listens only after the deletion, which sends on `lostPosts` too, so that a call seen here
    // must come from the like.
    const stop = lostPosts.listen(lost);
    await expect(toggleLikePost(post)).rejects.toMatchObject({ status: 404 });
    expect(lost).toHaveBeenCalledWith(post.id);
    stop();
  });
});

it("keeps each person's likes, favourites and history to themselves", async () => {
  const post = await getPostById(await publish("夜色"));
  await addUserViewRecord(post, {});
  await toggleFavoritePost(post);
  await toggleLikePost(post);
  expect(await firstId(getOwnPosts(1))).toBe(post.id);
  expect(await firstId(fetchUserLikedPosts(1))).toBe(post.id);
  expect(await firstId(fetchUserViewHistoryPostsPage(1))).toBe(post.id);
  expect([likes.isOn(post.id), favorites.isOn(post.id)]).toEqual([true, true]);

  await server.signIn(2);
  // Same phone, other person: the marks must not carry over.
  expect([likes.isOn(post.id), favorites.isOn(post.id)]).toEqual([false, false]);
  expect(await firstId(fetchUserLikedPosts(1))).not.toBe(post.id);
});

it("asks a guest who likes a post to log in", async () => {
  const post = await getPostById(await publish("夜色"));
  await session.logout();
  const asked = vi.fn();
  const stop = session.loginRequests.listen(asked);
  // A guest's like resolves to false instead of rejecting, and leads to exactly one request to log
  // in.
  expect(await toggleLikePost(post)).toBe(false);
  expect(asked).toHaveBeenCalledOnce();
  stop();
});

it("finds posts and people by a word", async () => {
  const id = await publish("极光追逐者");
  // The word has spaces around it and is only a part of the title; neither may prevent the match.
  const wanted = { keyword: " 极光追逐 ", where: "home", tabs: ["video"] } as const;
  expect(await searchPostsNew(wanted, 1)).toMatchObject({ items: [{ id }] });
});

it("finds further pages although a reported post is left out", async () => {
  // Whether the report succeeds doesn't matter here, since the post is hidden on this phone either
  // way.
  await reportPost("1", "其他违规", "").catch(() => {});
  const reply = Response.json({ data: { items: [{ post_id: "1" }, { post_id: "2" }] } });
  vi.spyOn(globalThis, "fetch").mockResolvedValueOnce(reply);
  const page = searchPostsNew({ keyword: "海", where: "home", tabs: ["video"], size: 2 }, 1);
  // Two records for a size of 2 make a full page, so more is expected although only one post is
  // left.
  expect(await page).toMatchObject({ items: [{ id: "2" }], hasMore: true });
});

it("leaves out a broken tag, not all of them", async () => {
  // The middle tag has no name and is dropped; the others spell their keys in different ways, and
  // the text "3" becomes a number.
  const tags = [{ id: "3", name: "海边" }, { id: 4 }, { tag_id: 5, tag_name: "城市" }];
  const reply = new Response(JSON.stringify({ success: true, data: { list: tags } }));
  vi.spyOn(globalThis, "fetch").mockResolvedValueOnce(reply);
  expect(await getTagList()).toEqual([
    { id: 3, name: "海边" },
    { id: 5, name: "城市" },
  ]);
  // Takes the spy off `fetch` again for the tests that follow.
  vi.restoreAllMocks();
});

const ids = (posts: readonly Post[]) => posts.map(({ id }) => id);

it("pages through the templates of one kind or both", async () => {
  const templates = new PagedList<Post>((page) => getPostsTemplateList(page));
  await templates.refresh();
  expect(templates.items).toHaveLength(10);
  await templates.loadMore();
  // Two loads exhaust the list, so the comparison below filters all templates and not just a first
  // page.
  expect(templates.canLoadMore).toBe(false);
  const videos = await getPostsTemplateList(1, ["VIDEO"]);
  expect(ids(videos.items)).toEqual(ids(templates.items.filter(isVideo)));
  expect(videos.items[0]).toMatchObject({ isMadeByAi: true, isAction: true });
});
