/*
 * Runs the whole server in memory and checks its sample data through the public routes, as a
 * client would see it. One test gathers the media paths named in posts, scripts and faces and asks
 * for each; the other follows a comment thread. Both page through the posts with allPosts and
 * share one app, closed at the end.
 */
import { afterAll, expect, it } from "vitest";
import { createServer } from "../createServer";

const app = createServer();
afterAll(() => app.close());

const ALL = { type_list: [0, 1, 2], content_type_list: ["IMAGE_SET", "VIDEO", "IMAGE_TEXT"] };

async function post(url: string, payload: object) {
  const reply = await app.inject({ method: "POST", url: `/api/v1/newPost/${url}`, payload });
  return reply.json().data;
}

async function allPosts(): Promise<Record<string, unknown>[]> {
  const { items, total } = await post("tag/post/list", { ...ALL, page: 1 });
  // The first reply states the total, and further pages are added until that many posts are there.
  for (let page = 2; items.length < total; page++)
    items.push(...(await post("tag/post/list", { ...ALL, page })).items);
  return items;
}

it("has every picture and video that the sample posts, their people and the markets name", async () => {
  const posts = await allPosts();
  // Without this, an empty list of posts would name few pictures and the test could pass for
  // nothing.
  expect(posts.length).toBeGreaterThan(100);
  const scripts = await app.inject("/api/v1/scripts?size=50");
  const faces = await app.inject("/api/v1/faces/market/public");
  const shown = JSON.stringify(posts) + scripts.body + faces.body;
  // A path ends at a quote, a backslash or a question mark, so `/media/art/a.svg?w=720` counts as
  // `/media/art/a.svg`. The set asks for each path once.
  const named = new Set(shown.match(/\/media\/[^"\\?]+/g));
  // Collecting the failures first makes the report name every missing path, not just the first.
  const missing = [];
  for (const url of named) {
    const reply = await app.inject({ method: "HEAD", url });
    if (reply.statusCode !== 200) missing.push(url);
  }
  expect(missing).toEqual([]);
});

it("puts answers into the thread and to the person that they are for", async () => {
  const posts = await allPosts();
  const noodles = posts.find(({ title }) => title === "一碗面，汤熬了九个小时")!;
  const { items } = await post("get/comment", { post_id: noodles.post_id, page: 1, size: 20 });
  const recipe = items.find(({ content }: { content: string }) => content.startsWith("葱油"));
  const thread = { post_id: noodles.post_id, parent_comment_id: recipe.comment_id };
  const replies = await post("get/comment", { ...thread, page: 1, size: 20 });
  expect(replies.items[0]).toMatchObject({ user_name: "七分糖", user_address: "四川" });
  expect(replies.items[3]).toMatchObject({ is_author: true, reply_to_user_name: "七分糖" });
});
