/*
 * Both tests fill a `PagedList`, connect it by `keepCurrent` and then send a broadcast as the app
 * would. The first expects the list to take over the post that was sent; the second runs against
 * the test server and expects the post to be loaded again.
 */
import { expect, it, onTestFinished, vi } from "vitest";
import { blockUser } from "../api/account";
import { request } from "../api/request";
import { decided } from "../api/testDecision";
import { useTestServer } from "../api/testServer";
import { PagedList } from "../kernel/PagedList";
import { RecordReader } from "../kernel/RecordReader";
import { getPostById } from "./calls/postById";
import { keepCurrent } from "./keepCurrent";
import { markedPosts } from "./marks/interactions";
import { lostPeople } from "./people/lostPeople";
import { type Post, readPost } from "./Post";
import { createPost } from "./publish/createPost";

const server = useTestServer({ samples: "people" });

it("shows the counts that a post had on its own page when it was marked there", async () => {
  const listed = readPost(new RecordReader({ id: "a", like_count: 5 }));
  const posts = new PagedList<Post>(async () => ({ items: [listed], hasMore: false }));
  await posts.refresh();
  // Registers the function that `keepCurrent` returns, so that listening ends even if an
  // expectation fails.
  onTestFinished(keepCurrent(() => [{ posts, removeWhere: () => {} }]));
  const post = { ...listed, likes: 700 };
  markedPosts.send({ post, mark: "LIKE", isOn: true });
  expect(posts.items).toEqual([post]);
});

it("removes the quoted comment of a person who was blocked", async () => {
  await server.signIn(0);
  const media = { contentType: "VIDEO", mediaUrls: ["/media/clips/city.mp4"] } as const;
  const post = { title: "夜色", description: "城市", scope: 2, isAi: 1, ...media } as const;
  const post_id = await createPost(post, { once: decided() });
  await server.signIn(1);
  const said = await request("POST", "/api/v1/newPost/add/comment", {
    body: { post_id, content: "好看" },
  });
  const { comment_id } = said as { comment_id: string };
  // After this like, the post loaded below is expected to carry the comment as its
  // `highlightedComment`.
  await request("POST", "/api/v1/newPost/like/comment", { body: { comment_id, post_id } });

  await server.signIn(0);
  const items = [await getPostById(post_id)];
  const posts = new PagedList<Post>(async () => ({ items, hasMore: false }));
  await posts.refresh();
  const end = keepCurrent(() => [{ posts, removeWhere: () => {} }]);
  const { author, content } = posts.items[0]!.highlightedComment!;
  expect(content).toBe("好看");
  // The block must be complete before the broadcast, because the broadcast makes the list ask the
  // server for the post again.
  await blockUser(author.id);
  lostPeople.send(author.id);
  // The new post arrives in the background, with no promise to await, so the test polls for it.
  await vi.waitFor(() => expect(posts.items[0]!.highlightedComment).toBeUndefined());
  end();
});
