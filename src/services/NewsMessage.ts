import { isRecord, RecordReader } from "../kernel/RecordReader";

/** News for the signed-in person, as the socket tells it. */
export interface NewsMessage {
  readonly toUserId: string;
  /** One of the `MESSAGE_TYPES`, 15 for a direct message, -1 when unknown. */
  readonly messageType: number;
  /** Who caused it. */
  readonly userId: string;
  readonly title: string;
}

/** Frames of any other kind give nothing. */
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
