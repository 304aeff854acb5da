/*
 * Feeds `readDmNews` frames of many shapes and checks what it makes of them. The first table wraps
 * one and the same message in different layers and always expects the same fields back. The later
 * ones cover refusals, frames that only hint at a message, and notices that must be ignored.
 */
import { expect, it } from "vitest";
import { readDmNews } from "./readDmNews";

const message = {
  message_id: "m1",
  client_message_id: "c1",
  conversation_id: "lin_chen",
  seq: 4,
  sender_id: "chen",
  receiver_id: "lin",
  type: "text",
  content: "在吗",
  created_at: "2026-01-02T03:04:05Z",
};
/**
 * `bare` lacks the conversation and the number, which a "new_message" frame carries beside the
 * message instead of in it.
 */
const { conversation_id, seq, ...bare } = message;
const relayed = { ...bare, type: undefined, dm_message_type: "text", conversation_id, seq };
const ack = { type: "send_message_ack", success: true, data: { message } };
const conversation = { is_stranger: true };

it.each([
  ["an answer", ack],
  ["an answer to a message sent twice", { ...ack, success: undefined, is_duplicate: "1" }],
  ["an answer inside a text", { type: "text", content: ack }],
  ["an answer inside a result", { result: { payload: ack } }],
  ["a new message", { type: "new_message", data: { conversation_id, seq, message: bare } }],
  ["a flat message", { ...message, type: "dm.message.new" }],
  ["a relayed message", { type: "text", content: { message_content: relayed } }],
  ["a relayed text", { type: "text", content: JSON.stringify({ message_content: relayed }) }],
  ["a relayed record", { type: "text", content: { data: { data: { message } } } }],
])("finds the message in %s", (_, frame) => {
  expect(readDmNews(frame)).toMatchObject({
    kind: "message",
    conversationId: "lin_chen",
    message: { id: "m1", clientMessageId: "c1", seq: 4, senderId: "chen", content: "在吗" },
  });
});

// Without an `error_msg` or `message` the standard text is shown, and a `code` is not. Without a
// client id the refusal carries an empty one.
it.each([
  [
    { type: "send_message_ack", success: false, client_message_id: "c1", code: "blocked" },
    { clientMessageId: "c1", text: "消息发送失败，请点击重试" },
  ],
  [
    { type: "send_message_ack", data: { success: 0, error_msg: "太快了" } },
    { clientMessageId: "", text: "太快了" },
  ],
  [
    { type: "error", data: { client_message_id: "c1", message: "忙" } },
    { clientMessageId: "c1", text: "忙" },
  ],
])("reads a refusal from %j", (frame, refusal) => {
  expect(readDmNews(frame)).toEqual({ kind: "refused", ...refusal });
});

// The text with single quotes isn't valid JSON, but it names a `sender_id`, so it counts as
// "incomplete". A `message_id` alone isn't enough: the welcome notice has one and is ignored.
it.each([
  [{ type: "new_message", data: { message: { ...message, message_id: undefined } } }, "incomplete"],
  [{ type: "text", content: { sender_id: "chen" } }, "incomplete"],
  [{ type: "text", content: "{'message_id': 'm1', 'sender_id': 'chen'}" }, "incomplete"],
  [{ type: "text", content: { message_id: "m1", message_content: "欢迎回来" } }, undefined],
  [{ type: "text", content: { to_user_id: "lin", message_type: 3, title: "赞" } }, undefined],
  [{ type: "text", content: "收到", processing: true }, undefined],
  [{ type: "connected" }, undefined],
  ["hello", undefined],
])("reads %j as %s", (frame, kind) => {
  expect(readDmNews(frame)?.kind).toBe(kind);
});

it("tells whether the writer is a stranger", () => {
  const frame = { type: "new_message", data: { message, conversation } };
  expect(readDmNews(frame)).toMatchObject({ isStranger: true });
});
