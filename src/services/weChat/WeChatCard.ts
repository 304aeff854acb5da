/** What somebody sends to WeChat. */
export interface WeChatCard {
  /** A chat, or the person's Moments. */
  readonly scene: "session" | "timeline";
  readonly title: string;
  readonly description: string;
  readonly thumbnailUrl?: string;
  readonly url: string;
}
