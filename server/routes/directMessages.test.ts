/*
 * Drives the direct message calls as three people of a community that is built anew for each test.
 * Tests create messages through `write` or in bulk through a dev call, take the conversation's id
 * from a person's list, and then read, mark or unblock with it. They pin down paging, order, who
 * may open a conversation, unread counts, strangers, blocks and refusals. Both paging tests share
 * one loop that follows the server's cursor to its end.
 */
import { afterEach, beforeEach, expect, it } from "vitest";
import { type Person, testCommunity } from "../posts/testCommunity";

let community: ReturnType<typeof testCommunity>;
let lin: Person;
let chen: Person;
let su: Person;

beforeEach(async () => {
  community = testCommunity();
  lin = await community.join("林晚晴");
  chen = await community.join("陈屿");
  su = await community.join("苏小满");
});
afterEach(() => community.close());

/**
 * Unwraps `data` and drops the status, so tests that expect a refusal post directly instead.
 */
const list = async (person: Person, body: object = {}) =>
  (await person.post("/dm/conversations/list", body)).data;
/**
 * The list starts with the newest conversation, so this finds the one just written to; it is
 * undefined when the list is empty.
 */
const newest = async (person: Person) => (await list(person)).conversations[0];
const chat = (peer_id: string, count: number) =>
  community.guest.post("/dev/chat", { user_id: lin.id, peer_id, count });

/**
 * The first read gets undefined, which JSON leaves out of the body, so it starts at the newest
 * end. The loop stops at a falsy `next`, which covers both end marks: null for messages and an
 * empty string for conversations.
 */
async function allPages<T>(read: (from: unknown) => Promise<{ items: T[]; next: unknown }>) {
  const pages: T[][] = [];
  let next: unknown;
  do {
    const page = await read(next);
    pages.push(page.items);
    // Without the parentheses the line would be parsed as a block, not as an assignment to the
    // outer `next`.
    ({ next } = page);
  } while (next);
  return pages;
}

it("pages through a long conversation without a gap or a repeat", async () => {
  await chat(chen.id, 125);
  const { conversation_id } = await newest(lin);
  const pages = await allPages<number>(async (before_seq) => {
    const body = { conversation_id, before_seq, limit: 50 };
    const { data } = await chen.post("/dm/conversations/messages", body);
    expect(data.has_more).toBe(data.next_before_seq !== null);
    return { items: data.messages.map(({ seq }: any) => seq), next: data.next_before_seq };
  });
  // 125 messages at 50 a page. The last page reaches seq 1, so no empty fourth one follows.
  expect(pages.map(({ length }) => length)).toEqual([50, 50, 25]);
  // Pages run from new to old, but the messages within a page from old to new: 76–125, 26–75,
  // 1–25. Reversing just the order of the pages therefore gives 1 to 125.
  expect(pages.toReversed().flat()).toEqual(Array.from({ length: 125 }, (_, index) => index + 1));
});

it("lists conversations by their newest message, page by page", async () => {
  const others = [chen, su, await community.join("阿禾"), await community.join("豆沙包")];
  for (const { id } of others) {
    community.pass(1);
    await chat(id, 2);
  }
  const pages = await allPages<string>(async (cursor) => {
    const { conversations, next_cursor, has_more } = await list(lin, { limit: 2, cursor });
    expect(has_more).toBe(next_cursor !== "");
    return { items: conversations.map((each: any) => each.other_user_id), next: next_cursor };
  });
  const [first, second, third, fourth] = others.map(({ id }) => id);
  // The second page is full and still ends the loop, because the server looks one conversation
  // beyond the page before it offers a cursor.
  expect(pages).toEqual([
    [fourth, third],
    [second, first],
  ]);
});

it("opens a conversation to its two people only", async () => {
  await lin.write(chen.id, "只给你看");
  const { conversation_id } = await newest(lin);
  expect((await list(su)).conversations).toEqual([]);
  const [one, two] = conversation_id.split("_");
  // The real id, its halves swapped, a pair of su with herself, and no pair at all. The same 404
  // for each keeps su from learning which conversations exist.
  for (const id of [conversation_id, `${two}_${one}`, `${su.id}_${su.id}`, su.id]) {
    const messages = await su.post("/dm/conversations/messages", { conversation_id: id });
    expect(messages).toMatchObject({ status: 404 });
    expect(await su.post(`/dm/conversations/${id}/read`, { read_seq: 1 })).toMatchObject({
      status: 404,
    });
    expect(await su.post(`/dm/conversations/${id}/unblock`)).toMatchObject({ status: 404 });
  }
  const guest = await community.guest.post("/api/v1/dm/conversations/list");
  expect(guest.status).toBe(401);
  // The refused calls to mark seq 1 as read changed nothing for the person the message was meant
  // for.
  expect(await newest(chen)).toMatchObject({ unread_count: 1 });
});

it("counts what a person hasn't read, and tells the writer when they have", async () => {
  for (const text of ["在吗", "有个本子想给你看", "不急"]) await lin.write(chen.id, text);
  await chen.write(lin.id, "在");
  const { conversation_id } = await newest(chen);
  const path = `/dm/conversations/${conversation_id}/read`;
  // Seqs 1 to 3 come from lin and seq 4 from chen. Marking up to 1 after 2 must not take the mark
  // back, so just seq 3 stays unread for chen.
  await chen.post(path, { read_seq: 2 });
  await chen.post(path, { read_seq: 1 });
  expect(await newest(chen)).toMatchObject({ unread_count: 1, latest_message_preview: "在" });
  expect(await newest(lin)).toMatchObject({ unread_count: 1 });
  const { data } = await lin.post("/dm/conversations/messages", { conversation_id });
  const isRead = data.messages.map(({ read_at }: any) => read_at !== null);
  // Seqs 1 and 2 were read by chen; 3 was not, and lin has not marked chen's seq 4.
  expect(isRead).toEqual([true, true, false, false]);
});

it("counts as a stranger whom one neither follows nor has answered", async () => {
  // Having written to somebody is enough for the writer not to see a stranger; the other side sees
  // one until they answer.
  await lin.write(chen.id, "你好");
  expect(await newest(lin)).toMatchObject({ is_stranger: false });
  expect(await newest(chen)).toMatchObject({ is_stranger: true });
  await chen.write(lin.id, "你好呀");
  expect(await newest(chen)).toMatchObject({ is_stranger: false });
});

it("lets nobody write across a block, until whoever set it takes it back", async () => {
  await lin.post("/user/block", { r_user_id: chen.id });
  expect(await lin.write(chen.id, "喂")).toMatchObject({ error_msg: "你已将对方加入黑名单" });
  expect(await chen.write(lin.id, "喂")).toMatchObject({ success: false, code: "blocked" });

  // The blocker's list shows the blocked person even without messages.
  const blocked = await newest(lin);
  expect(blocked).toMatchObject({ is_blocked: true, other_user: { user_name: "陈屿" } });
  expect((await list(chen)).conversations).toEqual([]);

  const unblock = `/dm/conversations/${blocked.conversation_id}/unblock`;
  // Unblocking lifts a block the caller has set, so chen's call leaves lin's in force.
  await chen.post(unblock);
  expect(await chen.write(lin.id, "喂")).toMatchObject({ success: false });
  await lin.post(unblock);
  // The block alone had put this conversation in the list, so it goes together with the block.
  expect((await list(lin)).conversations).toEqual([]);
  expect(await chen.write(lin.id, "喂")).toMatchObject({ success: true });
});

it("refuses messages to an account that is to be deleted, and says why", async () => {
  // The account can still be found after this, hence a reason of its own, distinct from that for
  // an unknown id.
  await chen.post("/user/delete");
  expect(await lin.write(chen.id, "在吗")).toMatchObject({
    success: false,
    error_msg: "该账号已申请注销",
  });
  expect(await lin.write("nobody", "在吗")).toMatchObject({ error_msg: "该用户不存在" });
  expect((await list(lin)).conversations).toEqual([]);
});
