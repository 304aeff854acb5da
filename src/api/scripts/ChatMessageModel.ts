/*
 * Holds one message of a chat and converts it from and to maps, with the time in milliseconds and
 * the type in a prefixed form.
 */
import { isRecord, type RecordReader } from "../../kernel/RecordReader";
import { ImmutableRecord } from "./ImmutableRecord";

const MESSAGE_TYPES = ["user", "assistant", "system", "error", "completion"] as const;

export type MessageType = (typeof MESSAGE_TYPES)[number];

export class ChatMessageModel extends ImmutableRecord {
  readonly id: string = "";
  readonly content: string = "";
  readonly isUser: boolean = false;
  readonly timestamp: Date = new Date(0);
  readonly messageType: MessageType = "user";
  readonly attachmentUrl?: string;
  readonly metadata?: Readonly<Record<string, unknown>>;

  constructor(fields: Partial<ChatMessageModel> = {}) {
    super();
    Object.assign(this, fields);
  }

  /**
   * Compares the type with the prefixed form of each known one: "MessageType.error" gives "error",
   * but a bare "error" falls back to "user". `isUser` is read by itself, not worked out from the
   * type.
   */
  static fromMap(record: RecordReader): ChatMessageModel {
    const type = record.text("messageType");
    const metadata = record.value("metadata");
    return new ChatMessageModel({
      id: record.text("id"),
      content: record.text("content"),
      isUser: record.flag("isUser"),
      timestamp: record.date("timestamp") ?? new Date(0),
      messageType: MESSAGE_TYPES.find((each) => wireText(each) === type) ?? "user",
      attachmentUrl: record.optionalText("attachmentUrl"),
      metadata: isRecord(metadata) ? metadata : undefined,
    });
  }

  toMap() {
    return {
      ...this,
      timestamp: this.timestamp.getTime(),
      messageType: wireText(this.messageType),
    };
  }
}

/**
 * Reading and writing both use this form. If it changes, the types in records written earlier are
 * no longer found and turn into "user".
 */
const wireText = (type: MessageType): string => `MessageType.${type}`;
