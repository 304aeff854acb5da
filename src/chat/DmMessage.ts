import type { DirectMessage } from "../api/directMessages";

export type DmMessageType = DirectMessage["type"];

/** An own message is on its way until the server has it, or the sending has failed. */
export type DmMessageStatus = "sending" | "sent" | "failed";

/**
 * One message. It never changes: another one takes its place. Until the server has it, `id` is empty and
 * `seq` 0, and the picture may be one of the app's own files.
 */
export interface DmMessage extends DirectMessage {
  readonly status: DmMessageStatus;
  /** Why sending it failed. */
  readonly errorMessage: string;
}

export const fromServer = (message: DirectMessage): DmMessage => ({
  ...message,
  status: "sent",
  errorMessage: "",
});

const LONGEST_PREVIEW = 20;

/** One line for lists, counted in characters as the server does. */
export function previewOf(message: DmMessage | undefined): string {
  if (!message) return "暂无消息";
  return message.status === "failed" ? `[发送失败] ${wordsOf(message)}` : wordsOf(message);
}

function wordsOf(message: DmMessage): string {
  if (message.type === "image") return "[图片]";
  const characters = [...message.content];
  if (characters.length <= LONGEST_PREVIEW) return message.content;
  return `${characters.slice(0, LONGEST_PREVIEW - 3).join("")}...`;
}
