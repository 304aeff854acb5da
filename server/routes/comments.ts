/*
 * Serves the comments below posts: reading, writing, removing, liking and listing one's own.
 * Reading is open to guests, the rest needs a login. Posts and comments are mostly looked up
 * through `community`, with the reader, so that what is hidden from that person counts as missing.
 * Writes run in one transaction with their notices and, where sent, the analytics event, so a
 * refusal at any step undoes them together. Threads have two levels: roots, and replies that all
 * point to their root.
 */
import type { FastifyInstance } from "fastify";
import type { Account } from "../people/Accounts";
import type { Backend } from "../Backend";
import { ok } from "../envelope";
import { Fields } from "../Fields";
import { noticeRecord } from "../messages/noticeRecord";
import { RateLimit } from "../people/RateLimit";
import { askedPage } from "../pageOf";
import type { Comment } from "../posts/Comment";
import { commentRecord } from "../posts/commentRecord";
import { countCharacters } from "../posts/countCharacters";
import type { Post } from "../posts/Post";
import { placeIn } from "../posts/placeIn";
import { Refusal } from "../Refusal";

export const LONGEST_COMMENT = 2000;
const MOST_AT_A_TIME = 100;
const TIME_MS = 10 * 60_000;
/** The longest comment in UTF-16 units, with room to spare: a character may take several. */
const MOST_UNITS = 50_000;

export function commentRoutes(app: FastifyInstance, backend: Backend): void {
  const { clock, comments, community, dailyTasks, events, news, store } = backend;
  // Shared by all requests to these routes and counted by the writer's id: 100 comments in ten
  // minutes.
  const pace = new RateLimit(MOST_AT_A_TIME, TIME_MS, "评论过于频繁，请稍后再试", clock);

  app.post("/api/v1/newPost/get/comment", (request) => {
    const visitor = backend.visitor(request);
    const body = new Fields(request.body);
    const post = community.findPost(body.text("post_id", 64), visitor);
    const asked = askedPage(body);
    // An empty id counts as none and asks for the roots.
    const rootId = body.optionalText("parent_comment_id", 64) || undefined;
    // The same ids go into the page and into the count below, so that both leave out the same
    // people.
    const hiddenIds = community.hiddenFrom(visitor);
    const { comments: shown, total } = comments.page({ postId: post.id, rootId, hiddenIds }, asked);
    const items = shown.map((comment) => commentRecord(backend, comment, post, visitor));
    // Uses the total of the list being paged. With 45 roots and a page size of 20 there are 3
    // pages, however many replies there are.
    const pages = Math.ceil(total / asked.size);
    // Without a `rootId`, `total` also counts the replies, which `items` doesn't contain.
    return ok({
      items,
      ...asked,
      pages,
      total: rootId ? total : comments.countUnder(post, hiddenIds),
    });
  });

  app.post("/api/v1/newPost/add/comment", (request) => {
    const caller = backend.caller(request);
    const body = new Fields(request.body);
    const post = community.findPost(body.text("post_id", 64), caller);
    // The limit here is in UTF-16 units and only bounds the raw text. The one in characters
    // follows after trimming.
    const content = (body.optionalText("content", MOST_UNITS) ?? "").trim();
    if (!content) throw new Refusal(400, "请输入评论内容");
    if (countCharacters(content) > LONGEST_COMMENT)
      throw new Refusal(400, `评论不能超过${LONGEST_COMMENT}个字`);
    const answered = answeredIn(body, post, caller);
    // Comes after the checks above, so that an empty, overlong or misplaced comment doesn't count
    // towards the limit.
    pace.take(caller.id);
    // Some fields are only read in here, after the comment has been added. If one of them is
    // refused, the transaction takes back the comment, its notices and the progress of daily
    // tasks.
    const comment = store.transaction(() => {
      const region = body.optionalText("user_address", 50) ?? "";
      const written = { postId: post.id, authorId: caller.id, content, region };
      const [added] = comments.addAll([
        { ...written, ...(answered && placeBelow(answered, caller)) },
      ]);
      news.comment(added!);
      const place = placeIn(body);
      dailyTasks.record(caller.id, { kind: "comment", postId: post.id, place, text: content });
      events.keep(body, caller.id);
      return added!;
    });
    return ok(commentRecord(backend, comment, post, caller));
  });

  app.post("/api/v1/newPost/remove/comment", (request) => {
    const caller = backend.caller(request);
    const body = new Fields(request.body);
    const comment = comments.get(body.text("comment_id", 64));
    // A removed comment may still be stored to hold its replies together, so being found isn't
    // enough.
    if (!comment || comment.isDeleted) throw new Refusal(404, "评论不存在或已删除");
    // The post isn't checked, as its author may have blocked the comment's author meanwhile.
    if (comment.authorId !== caller.id) throw new Refusal(403, "只能删除自己的评论");
    store.transaction(() => {
      comments.remove(comment);
      // Withdraws the notices of the comment, in the same transaction as its removal.
      news.removedComment(comment);
      events.keep(body, caller.id);
    });
    return ok();
  });

  app.post("/api/v1/newPost/like/comment", (request) => {
    const caller = backend.caller(request);
    const comment = community.findComment(new Fields(request.body).text("comment_id", 64), caller);
    const is_active = store.transaction(() => {
      // The same call likes and unlikes. Its result tells `news` which of the two has happened.
      const isLiked = comments.toggleLike(caller.id, comment.id);
      news.commentLike(isLiked, comment, caller.id);
      return isLiked;
    });
    return ok({ is_active });
  });

  app.post("/api/v1/newPost/me/comment/list", (request) => {
    const caller = backend.caller(request);
    const asked = askedPage(new Fields(request.body), 10);
    const { comments: written, total } = comments.writtenBy(caller.id, asked);
    // One's own comments have the same form as notices, with the post and the comment that they
    // answer.
    const items = written.map((comment) => noticeRecord(backend, news.about(comment), caller));
    return ok({ items, ...asked, total });
  });

  function answeredIn(body: Fields, post: Post, caller: Account): Comment | undefined {
    // `to_comment_id` goes first, since an answer to a reply carries both ids and the parent is
    // then only the root.
    const id = body.optionalText("to_comment_id", 64) || body.optionalText("parent_comment_id", 64);
    if (!id) return undefined;
    const answered = community.findComment(id, caller);
    if (answered.postId !== post.id) throw new Refusal(400, "评论不属于该帖子");
    return answered;
  }

  // Keeps threads at two levels. An answer to a root gets that root's id; an answer to a reply
  // joins the same root and notes the reply and its addressee separately.
  function placeBelow(answered: Comment, caller: Account) {
    if (!answered.rootId) return { rootId: answered.id };
    const toUserId = addresseeOf(answered, caller);
    return { rootId: answered.rootId, toCommentId: answered.id, toUserId };
  }

  // Finds the first person other than the caller: the author of the answered comment, then that
  // comment's addressee, then the root's author. Someone who continues their own reply thus
  // addresses their former partner. Alone in a thread, they address nobody.
  function addresseeOf(answered: Comment, { id }: Account): string | undefined {
    const root = answered.rootId ? comments.get(answered.rootId) : undefined;
    const present = [answered.authorId, answered.toUserId, root?.authorId];
    return present.find((each) => each !== undefined && each !== id);
  }
}
