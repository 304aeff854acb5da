import type { DirectMessage } from "../api/directMessages";

export const LONGEST_TEXT = 2000;

export type DmMessageType = DirectMessage["type"];

/** Messages from others are always "sent". */
export type DmMessageStatus = "sending" | "sent" | "failed";

/**
 * Until the server sends an own message back, `id` is empty, and a picture's `content` may be a local
 * address.
 */
export interface DmMessage extends DirectMessage {
  readonly status: DmMessageStatus;
  readonly errorMessage: string;
}

export const fromServer = (message: DirectMessage): DmMessage => ({
  ...message,
  status: "sent",
  errorMessage: "",
});

const LONGEST_PREVIEW = 20;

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
