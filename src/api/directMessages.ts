import { now } from "../kernel/clock";
import { readList, RecordReader } from "../kernel/RecordReader";
import { ApiError, errorText } from "./ApiError";
import { askTwice } from "./askTwice";
import { type Person, readPerson } from "./Person";
import { request, segment } from "./request";

/** What one person wrote to another, as the server has it. */
export interface DirectMessage {
  readonly id: string;
  /** The mark that the sending device gave it; empty when unknown. */
  readonly clientMessageId: string;
  readonly senderId: string;
  readonly receiverId: string;
  readonly type: "text" | "image";
  /** The text, or where the picture is. */
  readonly content: string;
  readonly createdAt: Date;
  /** Its place in the conversation, from 1 and without gaps; 0 where the server doesn't tell. */
  readonly seq: number;
  readonly readAt?: Date | undefined;
}

export interface DirectConversation {
  readonly id: string;
  readonly peer: Pick<Person, "id" | "name" | "avatarUrl">;
  readonly isStranger: boolean;
  readonly isBlocked: boolean;
  /** None where the server leaves the counting to the phone. */
  readonly unreadCount: number | undefined;
  /** The newest message; its text may be cut short. */
  readonly latest: DirectMessage | undefined;
}

const ROOT = "/api/v1/dm/conversations";
const PAGE_SIZE = 50;
const TIMEOUT_MS = 15_000;

interface ConversationPage {
  readonly conversations: DirectConversation[];
  /** Leads to the next page; none after the last. */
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
  /** Leads to the page before this one. */
  readonly nextBeforeSeq: number;
}

/** The newest messages or, with `beforeSeq`, those right before a place. */
export async function getMessages(
  conversationId: string,
  beforeSeq: number | undefined,
  signal: AbortSignal,
): Promise<MessagePage> {
  const body = { conversation_id: conversationId, before_seq: beforeSeq, limit: PAGE_SIZE };
  const reply = new RecordReader(await post("/messages", body, signal));
  return {
    messages: readList(reply.value("messages"), readDirectMessage).toSorted(compareDmMessages),
    nextBeforeSeq: reply.integer("next_before_seq"),
  };
}

/** By their places, or by their times where one has no place. */
export const compareDmMessages = (one: DirectMessage, other: DirectMessage): number =>
  one.seq > 0 && other.seq > 0
    ? one.seq - other.seq
    : one.createdAt.getTime() - other.createdAt.getTime();

/** Tells that all up to a place has been read. */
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
  await askTwice(() => post(`/${segment(conversationId)}/unblock`, undefined, signal));
}

/** Throws on what lacks an id, a sender or a content. */
export function readDirectMessage(record: RecordReader): DirectMessage {
  const message = {
    id: record.filledText("message_id") ?? "",
    clientMessageId: record.filledText("client_message_id") ?? "",
    senderId: record.filledText("sender_id") ?? "",
    receiverId: record.filledText("receiver_id") ?? "",
    type: record.filledText("type", "dm_message_type") === "image" ? "image" : "text",
    content: record.text("content", "dm_message_content").trim(),
    createdAt: record.date("created_at") ?? new Date(now()),
    seq: record.integer("seq"),
    readAt: record.date("read_at"),
  } as const;
  if (!message.id || !message.senderId || !message.content)
    throw new TypeError("Part of a direct message is missing");
  return message;
}

function readConversation(record: RecordReader): DirectConversation {
  const id = record.filledText("conversation_id");
  const person = readPerson(record.inner("other_user"));
  const peerId = person.id || record.filledText("other_user_id");
  if (!id || !peerId) throw new TypeError("A conversation without its people");
  const latest = {
    message_id: record.value("latest_message_id"),
    sender_id: record.value("latest_sender_id"),
    type: record.value("latest_message_type"),
    content: record.value("latest_message_preview"),
    created_at: record.value("latest_message_at"),
    seq: record.value("latest_seq"),
  };
  return {
    id,
    peer: { ...person, id: peerId },
    isStranger: record.flag("is_stranger"),
    isBlocked: record.flag("is_blocked"),
    unreadCount: record.optionalInteger("unread_count"),
    latest: readList([latest], readDirectMessage)[0],
  };
}

async function post(path: string, body: object | undefined, signal: AbortSignal): Promise<unknown> {
  try {
    return await request("POST", `${ROOT}${path}`, { body, signal, timeoutMs: TIMEOUT_MS });
  } catch (failure) {
    // It stays the kind of failure that it is: by that, lists know when to try again.
    if (failure instanceof ApiError && !errorText(failure.reply))
      failure.message = "私信服务暂时不可用，请稍后重试";
    throw failure;
  }
}
