/*
 * Checks three steps of the messages feature with tables of cases: wording the age of a message,
 * completing a link that lacks its scheme, and reading what a comment notice answers. The time
 * cases run on a fake clock, which is put back after each test. The context cases start from raw
 * server fields and pass through readMessageApiRecord first, so they cover both readers together.
 */
import { afterEach, expect, it, vi } from "vitest";
import { readMessageApiRecord } from "../../api/MessageApiRecord";
import { RecordReader } from "../../kernel/RecordReader";
import { formatMessageTime } from "./formatMessageTime";
import { completeLink } from "./openMessageLink";
import { readCommentContext } from "./readCommentContext";

afterEach(() => void vi.useRealTimers());

const MINUTE = 60_000;
const HOUR = 60 * MINUTE;

// The rows sit at the edges: a time in the future counts as just now, and one second short of a
// day is still 23 hours.
it.each([
  [-HOUR, "刚刚"],
  [59_000, "刚刚"],
  [MINUTE, "1分钟前"],
  [24 * HOUR - 1000, "23小时前"],
  [7 * 24 * HOUR - 1000, "6天前"],
  [7 * 24 * HOUR, "3-5"],
])("tells the time of a message %i ms ago as %s", (age, text) => {
  // Month 2 is March, so the clock stands at 9:00 on 12 March in local time. Seven days earlier is
  // 5 March, hence "3-5" in whatever time zone the test runs.
  vi.useFakeTimers({ now: new Date(2026, 2, 12, 9) });
  expect(formatMessageTime(new Date(Date.now() - age))).toBe(text);
});

// A path with a dot in its query, and a text that merely contains a link, have to stay as they
// are.
it.each([
  ["nimbo.test/my/a", "https://nimbo.test/my/a"],
  ["//nimbo.test/a", "https://nimbo.test/a"],
  ["nimbo.test:80", "https://nimbo.test:80"],
  [" http://nimbo.test ", "http://nimbo.test"],
  ["/my/assets?id=1.5", "/my/assets?id=1.5"],
  ["看看 nimbo://post/5", "看看 nimbo://post/5"],
])("completes the link %j to %j", (text, link) => {
  expect(completeLink(text)).toBe(link);
});

const FIRST = { rootId: "1" };
/**
 * Shared by several rows. Alone it names the answered comment but quotes nothing, which reads as
 * deleted.
 */
const reply = { message_type: 3, comment_id: "2", parent_comment_id: "1" };
it.each([
  [
    "a reply to a comment",
    { ...reply, to_comment_info: { content: "好看" } },
    { rootId: "1", quote: "好看" },
  ],
  [
    "a reply that only its comment places",
    { comment_id: 2, comment: { root_comment_id: 1 } },
    FIRST,
  ],
  ["a reply beside its thread", { reply_comment_id: 2, comment_id: 1 }, FIRST],
  [
    "a reply that names the answered comment",
    { reply_comment_id: 2, comment_id: 2, to_comment: { id: 1 } },
    FIRST,
  ],
  ["a reply to a deleted comment", reply, { quote: "", isQuoteDeleted: true }],
  ["a comment", { message_type: 5, comment_id: "1" }, { rootId: undefined, isQuoteDeleted: false }],
  [
    "a reply to nothing",
    { message_type: 3, parent_comment_id: 0 },
    { rootId: undefined, isQuoteDeleted: false },
  ],
  ["a comment on a named post", { message_type: 5, post_title: "湖" }, { quote: "湖" }],
  [
    "a comment below a deleted one",
    { message_type: 5, to_comment: { id: 1, status: 2 } },
    { isQuoteDeleted: true },
  ],
  [
    "a wrapped reply",
    { ...reply, message_content: { comment: { to_comment: { content: "好看" } } } },
    { quote: "好看", isQuoteDeleted: false },
  ],
  [
    "a reply by the post's author",
    { ...reply, user_id: 7, post_user_id: "7" },
    { isByPostAuthor: true },
  ],
  ["a reply on a post by an unknown author", reply, { isByPostAuthor: false }],
])("reads the context of %s", (_, message, context) => {
  const record = readMessageApiRecord(new RecordReader(message));
  // Compares only the fields that a row names, so each row can leave out what it isn't about.
  expect(readCommentContext(record)).toMatchObject(context);
});
