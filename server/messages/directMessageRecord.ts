/*
 * Turns a stored message into a record with snake_case fields, its times written as ISO 8601 text
 * in UTC and `read_at` null while it is unread.
 */
import type { DirectMessage } from "./DirectMessages";

export function directMessageRecord(message: DirectMessage) {
  return {
    message_id: message.id,
    client_message_id: message.clientMessageId,
    conversation_id: message.conversationId,
    seq: message.seq,
    sender_id: message.senderId,
    receiver_id: message.receiverId,
    type: message.type,
    content: message.content,
    created_at: new Date(message.createdAt).toISOString(),
    read_at: message.readAt && new Date(message.readAt).toISOString(),
    status: "sent",
  };
}
