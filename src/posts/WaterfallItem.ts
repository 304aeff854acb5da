import type { Post } from "./Post";

export type WaterfallContentType = "image" | "video";

/** A post as cards show it: nothing that they need is missing. */
export interface WaterfallItem extends Omit<Post, "contentType" | "author"> {
  readonly contentType: WaterfallContentType;
  /** The cover. */
  readonly imageUrl: string;
  /** Width over height of the cover. */
  readonly aspectRatio: number;
  /** The author's name, empty when it isn't known. */
  readonly author: string;
  /** The author's picture, empty without one: `CustomAvatar` then draws their initial. */
  readonly avatar: string;
  /** Whether the signed-in person follows the author. */
  readonly isFollowed: boolean;
  /** When it was published, for reading. */
  readonly date: string;
}
