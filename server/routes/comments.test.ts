/*
 * Runs the comment routes against a test community and checks what different readers get back:
 * threads, counts, messages and lists of their own comments. Each test starts with a new community
 * of three people and one post by `lin`, so the expected totals count only what the test itself
 * writes. Comments go through the real routes, and each person reads with their own login, which
 * is how the effects of blocking become visible.
 */
import { afterEach, beforeEach, expect, it } from "vitest";
import { type Person, testCommunity } from "../posts/testCommunity";

let community: ReturnType<typeof testCommunity>;
let lin: Person;
let chen: Person;
let su: Person;
let post_id: string;

beforeEach(async () => {
  community = testCommunity();
  lin = await community.join("林晚晴");
  chen = await community.join("陈屿");
  su = await community.join("苏小满");
  post_id = await lin.publish("海边");
});
afterEach(() => community.close());

/**
 * Without a parent this gives the top level of the thread, with one the replies below it.
 */
const thread = async (reader: Person, parent_comment_id?: string) =>
  (await reader.post("/newPost/get/comment", { post_id, parent_comment_id })).data;
const contents = ({ items }: { items: { content: string }[] }) =>
  items.map(({ content }) => content);
/**
 * Asks for both kinds of message at once. The newest comes first.
 */
const heard = async (reader: Person) =>
  (await reader.post("/user/message/list", { message_type_list: [5, 3] })).data.items;

it("keeps threads together and counts what is there", async () => {
  const root = await chen.comment(post_id, "第一");
  await su.comment(post_id, "第二");
  const reply = await su.comment(post_id, "回一", { parent_comment_id: root });
  // Names both the root and the reply. The reply counts as the one answered, so `su` is the person
  // replied to.
  await chen.comment(post_id, "回二", { parent_comment_id: root, to_comment_id: reply });

  const roots = await thread(lin);
  // The top level has the newest first, whereas replies below are in the order of writing.
  expect(contents(roots)).toEqual(["第二", "第一"]);
  // The total includes the two replies, though the items are only the two roots.
  expect(roots).toMatchObject({
    total: 4,
    pages: 1,
    items: [{ comment_num: 0 }, { comment_num: 2 }],
  });
  const replies = await thread(lin, root);
  expect(contents(replies)).toEqual(["回一", "回二"]);
  expect(replies.items[1]).toMatchObject({ reply_to_user_name: "苏小满", parent_comment_id: root });

  // Having written the post doesn't entitle `lin` to remove other people's comments below it.
  expect((await lin.post("/newPost/remove/comment", { comment_id: root })).status).toBe(403);
  await chen.post("/newPost/remove/comment", { comment_id: root });
  const after = await thread(lin);
  // A removed root with replies stays as an empty entry, so that the replies keep their place. It
  // no longer counts: the total falls from 4 to 3.
  expect(after.items[1]).toMatchObject({ content: "", is_deleted: true, comment_num: 2 });
  const { data } = await lin.post("/newPost/info", { post_id });
  expect([after.total, data.comment_count]).toEqual([3, 3]);

  for (const { comment_id } of replies.items)
    await (comment_id === reply ? su : chen).post("/newPost/remove/comment", { comment_id });
  // With the last reply gone, the empty root goes too.
  expect(contents(await thread(lin))).toEqual(["第二"]);
});

it("notifies the post's author and the person answered, each once", async () => {
  const root = await chen.comment(post_id, "好看");
  const reply = await su.comment(post_id, "同感", { parent_comment_id: root });
  // The post's author also hears of replies to other people's comments.
  expect(await heard(lin)).toMatchObject([{ content: "同感" }, { content: "好看" }]);
  expect(await heard(chen)).toMatchObject([
    {
      message_type: 3,
      reply_comment_id: reply,
      parent_comment_id: root,
      post_user_id: lin.id,
      to_comment_info: { comment_id: root, content: "好看", is_deleted: false },
    },
  ]);
  // Nobody has answered `su`, and her own comment doesn't notify her.
  expect(await heard(su)).toEqual([]);

  // A reply to one's own reply notifies the other person.
  await su.comment(post_id, "真的", { parent_comment_id: root, to_comment_id: reply });
  // The reply answered is by `su` herself and names no addressee, so the search goes on to the
  // root's author, `chen`.
  expect((await heard(chen)).map(({ content }: { content: string }) => content)).toEqual([
    "真的",
    "同感",
  ]);
  // Removing a comment also withdraws its notice, which leaves only the one for the later reply.
  await su.post("/newPost/remove/comment", { comment_id: reply });
  expect(await heard(chen)).toHaveLength(1);
});

it("stores nothing of a comment whose last field is refused", async () => {
  // This field is read last, when the comment has already been added within the transaction. The
  // refusal must undo that.
  const event_track_params = "x".repeat(10_000);
  const comment = { post_id, content: "好看", event_track_params };
  expect((await chen.post("/newPost/add/comment", comment)).status).toBe(400);
  expect(await thread(lin)).toMatchObject({ items: [], total: 0 });
});

it("likes a comment, once for each person", async () => {
  const comment_id = await chen.comment(post_id, "好看");
  const like = async (person: Person) =>
    (await person.post("/newPost/like/comment", { post_id, comment_id })).data.is_active;
  // The second call of `lin` takes her like back, so one like remains, that of `su`.
  expect([await like(lin), await like(su), await like(lin)]).toEqual([true, true, false]);
  expect((await thread(su)).items[0]).toMatchObject({ like_count: 1, is_liked: true });
  const { comment_info } = (await lin.post("/newPost/info", { post_id })).data;
  expect(comment_info).toMatchObject({ comment_id, like_count: 1, is_liked: false });
});

it("lists one's own comments with what they answer", async () => {
  const root = await chen.comment(post_id, "好看");
  await su.comment(post_id, "同感", { parent_comment_id: root });
  const { data } = await su.post("/newPost/me/comment/list");
  expect(data).toMatchObject({
    total: 1,
    items: [{ content: "同感", to_comment_info: { content: "好看" }, post_info: { post_id } }],
  });
});

it("leaves out those who are blocked, also from the counts, and takes no answer to them", async () => {
  const comment_id = await chen.comment(post_id, "好看");
  await su.comment(post_id, "同感", { parent_comment_id: comment_id });
  const root = await lin.comment(post_id, "谢谢");
  await chen.comment(post_id, "客气", { parent_comment_id: root });
  // By now there are two roots with one reply each, and `chen` has written one comment in each
  // thread.
  await su.post("/user/block", { r_user_id: chen.id });

  const seen = async (reader: Person) => {
    const { items, total } = await thread(reader);
    const { comment_count } = (await reader.post("/newPost/info", { post_id })).data;
    const replies = items.map(({ comment_num }: { comment_num: number }) => comment_num);
    return [contents({ items }), replies, total, comment_count];
  };
  // For `su`, the root by `chen` is gone together with her own reply to it, and so is his reply to
  // `lin`. The counts must agree with what is left, while `lin` still sees all four.
  expect(await seen(su)).toEqual([["谢谢"], [0], 1, 1]);
  expect(await seen(lin)).toEqual([["谢谢", "好看"], [1, 1], 4, 4]);

  await lin.post("/newPost/remove/comment", { comment_id: root });
  // The removed root would stay for its reply's sake, but `su` can't see that reply, so for her
  // nothing is left.
  expect(await seen(su)).toEqual([[], [], 0, 0]);
  const answer = { post_id, content: "？", parent_comment_id: comment_id };
  // To `su` the hidden comment counts as not found, even if she still knows its id.
  expect((await su.post("/newPost/add/comment", answer)).status).toBe(404);
});

it("lets people delete their comment on a post of somebody who has blocked them", async () => {
  const comment_id = await chen.comment(post_id, "好看");
  await lin.post("/user/block", { r_user_id: chen.id });
  const { items } = (await chen.post("/newPost/me/comment/list")).data;
  expect(items).toMatchObject([{ comment_id, content: "好看" }]);
  // The blocked author gets only the post's id and none of its contents.
  expect(items[0].post_info).toEqual({ post_id });
  expect((await chen.post("/newPost/remove/comment", { comment_id })).status).toBe(200);
  expect(contents(await thread(su))).toEqual([]);
});

// The first content is empty once trimmed, and the second is one character over the limit of 2000.
it.each<[string, object]>([
  ["without a word", { content: " \n" }],
  ["longer than a page", { content: "字".repeat(2001) }],
])("refuses a comment %s", async (_, changes) => {
  expect((await su.post("/newPost/add/comment", { post_id, ...changes })).status).toBe(400);
});

it("counts the characters of a comment as its reader does", async () => {
  // This family is one character to a reader but takes 11 UTF-16 units. The text has 22,000 units,
  // which is far over 2000 but still below the limit for the raw field.
  const content = "👨‍👩‍👧‍👦".repeat(2000);
  expect((await su.post("/newPost/add/comment", { post_id, content })).status).toBe(200);
});

it("refuses an answer to a comment under another post", async () => {
  const other = await lin.publish("山里");
  const parent_comment_id = await chen.comment(other, "好看");
  const answer = { post_id, content: "同感", parent_comment_id };
  // The status is 400 and not 404, because both the post and the comment are visible to `su`.
  expect((await su.post("/newPost/add/comment", answer)).status).toBe(400);
});
