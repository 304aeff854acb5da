export type DmMessageType = "text" | "image";

/** An own message is on its way until the server has it, or the sending has failed. */
export type DmMessageStatus = "sending" | "sent" | "failed";

/** One message. It never changes: another one takes its place. */
export interface DmMessage {
  /** The server's id; empty until it has the message. */
  readonly id: string;
  /** The mark that the sending device gave it; empty when unknown. */
  readonly clientMessageId: string;
  readonly senderId: string;
  readonly receiverId: string;
  readonly type: DmMessageType;
  /** The text, or where the picture is: one of the app's own files until it is uploaded. */
  readonly content: string;
  readonly createdAt: Date;
  readonly status: DmMessageStatus;
  /** Its place in the conversation; 0 until the server has given one. */
  readonly seq: number;
  readonly readAt?: Date | undefined;
  /** How often sending it has failed. */
  readonly retryCount: number;
  /** Why sending it failed. */
  readonly errorMessage: string;
}

const LONGEST_PREVIEW = 20;

/** One line for lists, counted in characters as the server does. */
export function previewOf(message: DmMessage | undefined): string {
  if (!message) return "暂无消息";
  if (message.type === "image") return "[图片]";
  const characters = [...message.content];
  if (characters.length <= LONGEST_PREVIEW) return message.content;
  return `${characters.slice(0, LONGEST_PREVIEW - 3).join("")}...`;
}
