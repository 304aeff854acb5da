/*
 * Exercises the message calls from the outside: unread counts, announcements, push switches and
 * the reading of single messages. The first tests talk to a shared test server with a person
 * signed in before each. The later ones feed in made-up replies or records, to cover shapes that
 * the test server needn't send. Within a test the order of calls matters, because opening a list
 * changes the counts that are read next.
 */
import { beforeEach, describe, expect, it, vi } from "vitest";
import { RecordReader } from "../kernel/RecordReader";
import { readMessageApiRecord } from "./MessageApiRecord";
import { MessageHomeSnapshot } from "./MessageHomeSnapshot";
import { getMessageConfig, updateMessageConfig } from "./messageConfig";
import { getActivityList, getGlobalMessageList, getMessageHome, getMessageList } from "./messages";
import { session } from "./Session";
import { useTestServer } from "./testServer";

const server = useTestServer();
// `void` drops what `signIn` gives, so the hook returns nothing; Vitest would take a returned
// function for a cleanup.
beforeEach(async () => void (await server.signIn()));

it("counts what is unread, until its list is opened", async () => {
  const home = await getMessageHome();
  expect(home.countOf(2)).toBe(2);
  expect(home.latestOf(2)?.userName).toBe("苏小满");

  // Asking for page 1 is what brings the count from 2 to 0 below, even though `hasMore` says that
  // further pages are unread by eye.
  const fans = await getMessageList([2], 1);
  expect(fans.hasMore).toBe(true);
  expect(fans.items.slice(0, 2)).toMatchObject([
    { messageType: 2, userName: "苏小满", isFollowed: false },
    { messageType: 2, userName: "陈屿", isFollowed: true },
  ]);
  expect((await getMessageHome()).countOf(2)).toBe(0);
});

it("gives everybody the same announcements, with an unread count for each person", async () => {
  const { items } = await getGlobalMessageList([7], 1);
  expect(items[0]).toMatchObject({ messageType: 7, title: "春日短剧周", linkName: "查看活动" });
  expect((await getMessageHome()).countOf(7)).toBe(0);
  // The first person has just opened the list and is at 0. The second hasn't, so the same
  // announcement still counts as 1 here.
  await server.signIn(1);
  expect((await getMessageHome()).countOf(7)).toBe(1);

  await session.logout();
  expect(await getActivityList()).toMatchObject([
    { title: "春日短剧周", url: expect.stringMatching(/^http.*\/activity\//) },
  ]);
});

it("keeps the push switches, all on at first", async () => {
  const config = await getMessageConfig();
  // A set of all the values equals `{ true }` only if not one switch is off.
  expect(new Set(Object.values(config))).toEqual(new Set([true]));
  const changed = { ...config, comment: false, upgrade: false };
  await updateMessageConfig(changed);
  expect(await getMessageConfig()).toEqual(changed);
});

// Each reply turns off comments in another shape or spelling: text in JSON, a number beside blank
// text, a nested object, a plain word. In the last one `review` is null, which has to count as
// missing and so as on.
it.each([
  { user_ge_tui_config: { config_json: '{"comment":"0"}' } },
  { user_ge_tui_config: { config_json: " ", comment: 0 } },
  { config_json: { comment: false } },
  { comment: "no", review: null },
])("reads the push switches of %j", async (data) => {
  vi.spyOn(globalThis, "fetch").mockResolvedValueOnce(Response.json({ data }));
  const { comment, ...others } = await getMessageConfig();
  // Restored before the expectation, so that a failure there doesn't leave the spy in place for
  // later tests.
  vi.restoreAllMocks();
  // The set folds the other five switches into one value. If one of them were off too, the list
  // would have three entries and not match.
  expect([comment, ...new Set(Object.values(others))]).toEqual([false, true]);
});

describe("a message", () => {
  const post_info = { post_id: 7, title: "海边" };

  // Rows hold a name, a raw message and just the fields that matter, as `toMatchObject` ignores
  // the rest. Without a type, a post alone reads as 0, a comment id makes it 5, and a comment that
  // is answered makes it 3. Both time rows mean the same moment: 1,700,000,000 seconds are 1.7e12
  // milliseconds.
  it.each([
    ["type as text", { message_type: "3" }, { messageType: 3 }],
    ["untold type, a like", { post_info }, { messageType: 0, postId: "7", content: "海边" }],
    ["untold type, a comment", { post_info, comment_id: 1 }, { messageType: 5, commentId: "1" }],
    ["untold type, a reply", { post_info, to_comment_info: { content: "好" } }, { messageType: 3 }],
    ["seconds", { created_at: 1_700_000_000 }, { createdAt: new Date(1.7e12) }],
    ["milliseconds as text", { date: "1700000000000" }, { createdAt: new Date(1.7e12) }],
    ["no time at all", { created_at: "刚刚" }, { createdAt: undefined }],
    [
      "ids in the link only",
      { link_url: "https://nimbo.test/posts/123?comment_id=9" },
      { postId: "123", commentId: "9" },
    ],
    ["0 for no comment", { post_info, comment_id: 0, reply_comment_id: "0" }, { commentId: "" }],
    ["a person further in", { extra: [{ by: { userid: 42 } }] }, { userId: "42" }],
    ["nobody", { id: 5 }, { id: "5", userId: "" }],
    ["an id that is none", { message_id: "null", id: 42 }, { id: "42" }],
    ["long text further in", { message_content: { details: "全文" } }, { details: "全文" }],
  ])("with %s", (_, message, expected) => {
    expect(readMessageApiRecord(new RecordReader(message))).toMatchObject(expected);
  });
});

it("prefers the counts by name to those of the messages", () => {
  // Type 6 has to give the 2 under `system`, not the 9 of its message. Type 0 has no message here
  // and still gives 4. The 50 of type -1 and the 9 of `other` must turn up in none of the three
  // counts.
  const home = new MessageHomeSnapshot({
    items: [
      { message_type: 1, count: 4, created_at: "2025-01-02T00:00:00Z", title: "新" },
      { message_type: 1, count: 0, created_at: "2025-01-01T00:00:00Z", title: "旧" },
      { message_type: 6, count: 9 },
      { message_type: -1, count: 50 },
    ],
    post_like: { total: 4 },
    system: 2,
    other: 9,
  });
  expect([0, 1, 6].map((type) => home.countOf(type))).toEqual([4, 4, 2]);
  expect(home.latestOf(1)?.title).toBe("新");
});
