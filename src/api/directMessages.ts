import { now } from "../kernel/clock";
import { readList, RecordReader } from "../kernel/RecordReader";
import { ApiError, errorText } from "./ApiError";
import { askTwice } from "./askTwice";
import { type Person, readPerson } from "./Person";
import { perform, request, segment } from "./request";

export interface DirectMessage {
  readonly id: string;
  /** The id that the sending device gave the message; empty when unknown. */
  readonly clientMessageId: string;
  readonly senderId: string;
  readonly receiverId: string;
  readonly type: "text" | "image";
  /** The text, or the address of the picture. */
  readonly content: string;
  readonly createdAt: Date;
  /** The message's number in the conversation, from 1 and without gaps; 0 if the server doesn't say. */
  readonly seq: number;
  readonly readAt?: Date | undefined;
}

export interface DirectConversation {
  readonly id: string;
  readonly peer: Pick<Person, "id" | "name" | "avatarUrl">;
  readonly isStranger: boolean;
  readonly isBlocked: boolean;
  /** Undefined if the server leaves the counting to the phone. */
  readonly unreadCount: number | undefined;
  /** The newest message, if the server names it. Its text may be cut short, a picture's address missing. */
  readonly latest: DirectMessage | undefined;
}

const ROOT = "/api/v1/dm/conversations";
const PAGE_SIZE = 50;
const TIMEOUT_MS = 15_000;

interface ConversationPage {
  readonly conversations: DirectConversation[];
  /** Pass this to get the next page; undefined after the last one. */
  readonly nextCursor: string | undefined;
}

export async function getConversations(
  cursor: string | undefined,
  signal: AbortSignal,
): Promise<ConversationPage> {
  const body = { limit: PAGE_SIZE, cursor: cursor ?? null };
  const reply = new RecordReader(await post("/list", body, signal));
  const next = reply.flag("has_more") ? reply.filledText("next_cursor") : undefined;
  return {
    conversations: reply.list("conversations", readConversation),
    nextCursor: next === cursor ? undefined : next,
  };
}

interface MessagePage {
  /** The oldest first. */
  readonly messages: DirectMessage[];
  /** Pass this as `beforeSeq` to get the page of older messages; 0 if there is none. */
  readonly nextBeforeSeq: number;
}

export async function getMessages(
  conversationId: string,
  beforeSeq: number | undefined,
  signal: AbortSignal,
): Promise<MessagePage> {
  const body = { conversation_id: conversationId, before_seq: beforeSeq, limit: PAGE_SIZE };
  const reply = new RecordReader(await post("/messages", body, signal));
  const messages = readList(reply.value("messages"), readDirectMessage);
  const next = reply.integer("next_before_seq");
  const goesOn = messages.length > 0 && next !== beforeSeq && hasMore(reply);
  return { messages: messages.toSorted(compareDmMessages), nextBeforeSeq: goesOn ? next : 0 };
}

function hasMore(reply: RecordReader): boolean {
  const names = ["has_more", "hasMore", "has_next", "hasNext"];
  const told = [reply, reply.inner("meta", "pagination")].map((part) =>
    part.optionalFlag(...names),
  );
  // Counts blank messages too, which the app leaves out.
  const count = reply.list("messages", (message) => message).length;
  return told.find((flag) => flag !== undefined) ?? count >= PAGE_SIZE;
}

export const compareDmMessages = (one: DirectMessage, other: DirectMessage): number =>
  one.seq > 0 && other.seq > 0
    ? one.seq - other.seq
    : one.createdAt.getTime() - other.createdAt.getTime();

export async function reportRead(
  conversationId: string,
  readSeq: number,
  signal: AbortSignal,
): Promise<void> {
  await post(`/${segment(conversationId)}/read`, { read_seq: readSeq }, signal);
}

export async function unblockConversation(
  conversationId: string,
  signal: AbortSignal,
): Promise<void> {
  await askTwice(() => post(`/${segment(conversationId)}/unblock`, undefined, signal, perform));
}

export function readDirectMessage(record: RecordReader): DirectMessage {
  const message = readFields(record);
  if (!message.id || !message.senderId || !message.content)
    throw new TypeError("Part of a direct message is missing");
  return message;
}

function readFields(record: RecordReader): DirectMessage {
  return {
    id: record.filledText("message_id") ?? "",
    clientMessageId: record.filledText("client_message_id") ?? "",
    senderId: record.filledText("sender_id") ?? "",
    receiverId: record.filledText("receiver_id") ?? "",
    type: record.filledText("dm_message_type", "type") === "image" ? "image" : "text",
    // `filledText` would take the message "null" for a blank one.
    content: record.text("dm_message_content").trim() || record.text("content").trim(),
    createdAt: record.date("created_at") ?? new Date(now()),
    seq: record.integer("seq"),
    readAt: record.date("read_at"),
  };
}

function readConversation(record: RecordReader): DirectConversation {
  const id = record.filledText("conversation_id");
  const person = readPerson(record.inner("other_user"));
  const peerId = person.id || record.filledText("other_user_id");
  if (!id || !peerId) throw new TypeError("A conversation without its people");
  return {
    id,
    peer: { ...person, id: peerId },
    isStranger: record.flag("is_stranger"),
    isBlocked: record.flag("is_blocked"),
    unreadCount: record.optionalInteger("unread_count"),
    latest: readLatest(record),
  };
}

function readLatest(record: RecordReader): DirectMessage | undefined {
  const latest = readFields(
    new RecordReader({
      message_id: record.value("latest_message_id"),
      sender_id: record.value("latest_sender_id"),
      type: record.value("latest_message_type"),
      content: record.value("latest_message_preview"),
      created_at: record.value("latest_message_at"),
      seq: record.value("latest_seq"),
    }),
  );
  // A picture needs no text, since its preview doesn't show one.
  return latest.content || latest.type === "image" ? latest : undefined;
}

async function post(
  path: string,
  body: object | undefined,
  signal: AbortSignal,
  send: typeof request | typeof perform = request,
): Promise<unknown> {
  try {
    return await send("POST", `${ROOT}${path}`, { body, signal, timeoutMs: TIMEOUT_MS });
  } catch (failure) {
    if (failure instanceof ApiError && !errorText(failure.reply))
      failure.message = "私信服务暂时不可用，请稍后重试";
    throw failure;
  }
}
