/*
 * Picks the type and title out of "text" frames, and returns undefined for other frames or those
 * without a `content` record.
 */
import { isRecord, RecordReader } from "../kernel/RecordReader";

export interface NewsMessage {
  /** -1 if the message has no type. */
  readonly messageType: number;
  readonly title: string;
}

export function readNewsMessage(frame: unknown): NewsMessage | undefined {
  if (!isRecord(frame) || !isRecord(frame.content)) return undefined;
  if (String(frame.type).trim().toLowerCase() !== "text") return undefined;

  const inner = isRecord(frame.content.message_content) ? frame.content.message_content : {};
  // Where both records have a field, the one directly in `content` wins, being spread last.
  const record = new RecordReader({ ...inner, ...frame.content });
  return {
    messageType: record.optionalInteger("message_type") ?? -1,
    title: record.text("title").trim(),
  };
}
