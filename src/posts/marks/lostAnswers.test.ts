/*
 * Checks that marks and follows end in the right state when the server fails or its answer gets
 * lost. Before each case one person writes a post, a comment and a reply, and a second person
 * signs in to mark them.
 */
import { beforeEach, expect, it } from "vitest";
import { follows } from "../../api/follow";
import { decided } from "../../api/testDecision";
import { useTestServer } from "../../api/testServer";
import { getPostById } from "../calls/postById";
import type { Comment } from "../comments/Comment";
import { commentLikes, createComment } from "../comments/commentApi";
import type { Post } from "../Post";
import { createPost } from "../publish/createPost";
import { favorites, likes } from "./interactions";

const server = useTestServer({ samples: "people" });
const LIKE_COMMENT = "/api/v1/newPost/like/comment";
const event = { eventName: "like" } as const;
let post: Post;
let comment: Comment;
let reply: Comment;

beforeEach(async () => {
  await server.signIn(0);
  const media = { contentType: "VIDEO", mediaUrls: ["/media/clips/city.mp4"] } as const;
  const work = { title: "夜色", description: "城市", scope: 2, isAi: 1, ...media } as const;
  const postId = await createPost(work, { once: decided() });
  const words = { postId, postUserId: "", content: "好看", source: 1 } as const;
  comment = (await createComment(words, event, decided()))!;
  reply = (await createComment({ ...words, answered: comment }, event, decided()))!;
  // The post is loaded only after this sign-in, so it carries the second person's marks.
  await server.signIn(1);
  post = await getPostById(postId);
});

// The table is built before `beforeEach` has run, when `post`, `comment` and `reply` are still
// unset, so each row reads them inside a function.
it.each([
  ["like", "/api/v1/posts/interactions", () => likes.flip(post.id, post, {})],
  ["favourite", "/api/v1/posts/interactions", () => favorites.flip(post.id, post, {})],
  ["like of a comment", LIKE_COMMENT, () => commentLikes.flip(comment.id, comment)],
  ["like of a reply", LIKE_COMMENT, () => commentLikes.flip(reply.id, reply)],
  ["follow", "/api/v1/user/followed", () => follows.flip(post.userId, event)],
])(
  "a %s counts if only the server's answer is lost, but not if the request fails",
  async (_, path, flip) => {
    await server.fail({ path, status: 500, times: 1 });
    // The failed flip must leave the mark off, or the next one would switch it off instead of on.
    await expect(flip()).rejects.toMatchObject({ status: 500 });
    await server.fail({ path, lose_answer: true, times: 1 });
    expect(await flip()).toBe(true);
    // One more flip turns the mark off, which shows that the lost answer was counted as on.
    expect(await flip()).toBe(false);
  },
);
