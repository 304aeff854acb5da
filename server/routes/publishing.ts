/*
 * Creates, withdraws and deletes posts, and answers questions about their videos. Both ways of
 * creating a post end in submit(), which sends it through the review and records the files it
 * shows in one transaction. Deleting goes through remove(), which checks existence and ownership
 * for the whole selection before it touches anything. One rate limit per account is shared by both
 * ways of publishing.
 */
import type { FastifyInstance } from "fastify";
import type { Account } from "../people/Accounts";
import type { Backend } from "../Backend";
import { ok } from "../envelope";
import { Fields } from "../Fields";
import { coverOf } from "../media/coverOf";
import { refuseRepeats } from "../honourRepeats";
import { RateLimit } from "../people/RateLimit";
import { newPostIn } from "../posts/newPostIn";
import { type NewPost, type Post, SCOPE } from "../posts/Post";
import { flawed, Refusal } from "../Refusal";
import { checkImageUrls } from "../media/checkImageUrls";

const LINK = 2000;
const MOST_AN_HOUR = 200;
const HOUR_MS = 60 * 60_000;
/**
 * Used to register the route and, when withdrawing, to name the request that a key belongs to.
 * Both must agree, or a withdrawal would look for the key under another request.
 */
const CREATE = { method: "POST", url: "/api/v1/newPost/create" };

export function publishingRoutes(app: FastifyInstance, backend: Backend): void {
  const { clock, posts, reviews, shownFiles, store } = backend;
  // Shared by the two routes that publish, so an account has 200 posts an hour in total, not for
  // each route.
  const pace = new RateLimit(MOST_AN_HOUR, HOUR_MS, "发布过于频繁，请稍后再试", clock);

  app.post(CREATE.url, (request) => {
    const caller = backend.caller(request);
    const body = new Fields(request.body);
    // Comes before the content is checked, so posts that are then refused go through the limit as
    // well.
    pace.take(caller.id);
    const post = submit({ ...newPostIn(body, caller.id), tagIds: tagIdsIn(body) });
    return ok({ post_id: post.id });
  });

  /** Deletes the post if it has arrived, or refuses it if it comes later. */
  app.post("/api/v1/newPost/withdraw", (request) => {
    const caller = backend.caller(request);
    const key = new Fields(request.body).text("once", 100);
    // Refusing the key and deleting the post have to succeed together. Otherwise a failure in
    // between could leave a refused key with its post still standing.
    store.transaction(() => {
      const answer = refuseRepeats(backend, caller.id, CREATE, key);
      // Without an earlier answer there is no post to delete, and refusing the key is all that
      // happens. The post may also be gone already, which is why it is looked up first.
      const { data } = (answer ?? {}) as { data?: { post_id: string } };
      if (data && posts.get(data.post_id)) remove(caller, [data.post_id]);
    });
    return ok();
  });

  app.post("/api/v1/newPost/remove", (request) => {
    const ids = new Fields(request.body).texts("post_id_list", { count: 100, length: 64 });
    // Ignores posts that are gone already, as another device may have deleted them.
    removeForGood(
      backend.caller(request),
      ids.filter((id) => posts.get(id)),
    );
    return ok();
  });

  app.delete<{ Params: { id: string } }>("/api/v1/posts/:id", (request) => {
    // Nothing is filtered here, unlike in the list above, so a post that is gone already is
    // answered with 404.
    removeForGood(backend.caller(request), [request.params.id]);
    return ok();
  });

  app.post("/api/v1/video/generate-cover", (request) => {
    // Called only for its check: guests are refused, and the account itself isn't needed.
    backend.caller(request);
    const coverUrl = coverOf(new Fields(request.body).text("video_url", LINK));
    // After this refusal, the app takes a frame of the video itself.
    if (!coverUrl) throw new Refusal(404, "无法从该视频获取封面");
    return ok({ cover_url: coverUrl });
  });

  /** Whether the caller has a post of this video, even one that nobody else sees. */
  app.post("/api/v1/video/published", (request) => {
    const visitorId = backend.caller(request).id;
    const videoUrl = new Fields(request.body).text("video_url", LINK);
    return ok({ is_published: posts.count({ visitorId, isOwn: true, videoUrl }) > 0 });
  });

  /** Publishes an episode as a post. With `is_public: false`, only its author sees it. */
  app.post("/api/v1/video/publish", (request, reply) => {
    const { id: authorId } = backend.caller(request);
    pace.take(authorId);
    const body = new Fields(request.body);
    const videoUrl = body.text("video_url", LINK);
    // An empty cover_url counts as missing too, so the picture that belongs to the video takes its
    // place.
    const coverUrl = body.optionalText("cover_url", LINK) || coverOf(videoUrl);
    if (!coverUrl) throw new Refusal(400, "缺少封面");
    checkImageUrls([videoUrl, coverUrl]);
    // Read for the check alone, the value isn't kept with the post.
    body.text("episode_id", 64);
    // The category becomes an ordinary tag, placed before the tags that were sent.
    const tags = [body.text("category", 20), ...body.texts("tags", { count: 20, length: 50 })];
    const post = submit({
      authorId,
      contentType: "VIDEO",
      title: body.text("title", 100),
      description: body.optionalText("description", 5000) ?? "",
      mediaUrls: [videoUrl],
      coverUrl,
      tagIds: posts.tagsNamed(tags),
      isAi: body.optionalInteger("is_ai", { min: 0, max: 1 }),
      scope: body.flag("is_public", true) ? SCOPE.both : SCOPE.nowhere,
    });
    reply.code(201);
    return ok({ id: post.id });
  });

  // Hands the post to the review and its files to shownFiles. If either fails, the transaction
  // undoes both.
  function submit(post: NewPost): Post {
    return store.transaction(() => {
      const submitted = reviews.submit(post);
      shownFiles.follow([], [JSON.stringify(post)]);
      return submitted;
    });
  }

  // The posts must be serialised from what remove() returns, because by then they can no longer be
  // read from the store.
  function removeForGood(author: Account, postIds: readonly string[]): void {
    store.transaction(() => {
      const removed = remove(author, postIds).map((post) => JSON.stringify(post));
      shownFiles.follow(removed, []);
    });
  }

  // Checks everything first and deletes afterwards, so it is all or none. Missing posts vanish in
  // flatMap and leave the list shorter: of two ids with one unknown, one post is found, and 1 < 2
  // gives the 404. A foreign post among them gives 403.
  function remove({ id }: Account, postIds: readonly string[]): Post[] {
    const found = postIds.flatMap((postId) => posts.get(postId) ?? []);
    if (found.length < postIds.length) throw new Refusal(404, "作品不存在或已删除");
    if (found.some((post) => post.authorId !== id)) throw new Refusal(403, "只能删除自己的作品");
    for (const postId of postIds) posts.remove(postId);
    return found;
  }

  // Keeps the ids of existing tags and drops unknown ones silently. Numbers may come as text: if
  // only tag 7 exists, [7, "7", 999] gives [7]. The result follows the order of posts.tags(), not
  // that of the request. Objects, lists and null are refused, since typeof calls them all
  // "object".
  function tagIdsIn(body: Fields): number[] {
    const given = body.optionalList("tag_id_list", 20) ?? [];
    if (given.some((id) => typeof id === "object")) throw flawed("wrong kind: tag_id_list");
    const wanted = new Set(given.map(Number));
    return posts.tags().flatMap(({ id }) => (wanted.has(id) ? id : []));
  }
}
