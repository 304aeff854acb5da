import { isRecord, RecordReader } from "../kernel/RecordReader";

export interface NewsMessage {
  readonly toUserId: string;
  /** -1 if the message has no type. */
  readonly messageType: number;
  /** The person who acted, such as the one who liked a post. */
  readonly userId: string;
  readonly title: string;
}

export function readNewsMessage(frame: unknown): NewsMessage | undefined {
  if (!isRecord(frame) || !isRecord(frame.content)) return undefined;
  if (String(frame.type).trim().toLowerCase() !== "text") return undefined;

  const inner = isRecord(frame.content.message_content) ? frame.content.message_content : {};
  const record = new RecordReader({ ...inner, ...frame.content });
  return {
    toUserId: record.text("to_user_id").trim(),
    messageType: record.optionalInteger("message_type") ?? -1,
    userId: record.text("user_id").trim(),
    title: record.text("title").trim(),
  };
}
