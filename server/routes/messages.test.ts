/*
 * Checks how notices are counted, marked as read and pushed, with two people in a fresh community:
 * Chen acts, and Lin, who owns the post, is told.
 */
import { afterEach, beforeEach, expect, it, onTestFinished, vi } from "vitest";
import { Pushes } from "../messages/Pushes";
import { type Person, testCommunity } from "../posts/testCommunity";

let community: ReturnType<typeof testCommunity>;
let lin: Person;
let chen: Person;
let post_id: string;

beforeEach(async () => {
  community = testCommunity();
  lin = await community.join("林晚晴");
  chen = await community.join("陈屿");
  post_id = await lin.publish("海边");
  // Opens one list beforehand, so that the counts in the tests start from nothing.
  await read(6);
});
afterEach(() => community.close());

const read = (...message_type_list: number[]) =>
  lin.post("/user/message/list", { message_type_list });

/**
 * Leaves out kinds with a count of 0, so a test names just what it expects and fails on any extra
 * kind.
 */
async function unread() {
  const { items: _, ...counts } = (await lin.post("/user/message/home")).data;
  return Object.fromEntries(Object.entries(counts).filter(([, count]) => count !== 0));
}

it("counts what others do by its kind, until that kind's list is opened", async () => {
  // Lin's comment on her own post must not count: `comment_post` below is 1, from Chen alone.
  const comment_id = await lin.comment(post_id, "自己的");
  await chen.post("/posts/interactions", { post_id, action_type: "LIKE" });
  await chen.post("/posts/interactions", { post_id, action_type: "FAVORITE" });
  await chen.post("/newPost/like/comment", { post_id, comment_id });
  await chen.post("/user/followed", { be_user_id: lin.id });
  await chen.comment(post_id, "好看");
  await chen.comment(post_id, "同感", { parent_comment_id: comment_id });
  const marks = { post_like: 1, post_favorite: 1, comment_like: 1 };
  const words = { comment_post: 1, comment_back: 1 };
  expect(await unread()).toEqual({ ...marks, ...words, user_follow: 1 });
  await read(0, 1, 4);
  expect(await unread()).toEqual({ ...words, user_follow: 1 });
});

/**
 * Sends the same request each time, as a second like takes the first one back. `follow` instead
 * states which way it goes.
 */
const like = () => chen.post("/posts/interactions", { post_id, action_type: "LIKE" });
const follow = (status: boolean) => chen.post("/user/followed", { be_user_id: lin.id, status });

it.each([
  ["like", "post_like", like],
  ["follow", "user_follow", follow],
])("tells of a %s once, however often it is taken back and set again", async (_, kind, set) => {
  // Spying on the prototype also reaches the instance that the server already made. It is restored
  // after each row, so calls don't add up.
  const pushed = vi.spyOn(Pushes.prototype, "sendNotice");
  onTestFinished(() => pushed.mockRestore());
  await set(true);
  expect(await unread()).toEqual({ [kind]: 1 });
  await set(false);
  expect(await unread()).toEqual({});
  await set(true);
  expect(await unread()).toEqual({ [kind]: 1 });
  // Opens the lists of both rows' kinds, so one test body fits both.
  await read(0, 2);
  await set(false);
  await set(true);
  // Setting it a third time, after it was read, neither makes it unread nor adds a second notice.
  expect(await unread()).toEqual({});
  expect((await read(0, 2)).data.total).toBe(1);
  expect(pushed).toHaveBeenCalledOnce();
});
