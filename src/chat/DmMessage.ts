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
  const words = shorten(wordsOf(message));
  return message.status === "failed" ? `[发送失败] ${words}` : words;
}

export function wordsOf({ type, content }: DmMessage): string {
  return type === "image" ? "[图片]" : content;
}

function shorten(text: string): string {
  const characters = [...text];
  if (characters.length <= LONGEST_PREVIEW) return text;
  return `${characters.slice(0, LONGEST_PREVIEW - 3).join("")}...`;
}
