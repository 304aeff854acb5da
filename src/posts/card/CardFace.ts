import type { WaterfallItem } from "../WaterfallItem";

/** What can be seen of a post before anybody touches it. */
export type CardFace = Pick<
  WaterfallItem,
  | "id"
  | "title"
  | "imageUrl"
  | "contentType"
  | "isLongArticle"
  | "isAi"
  | "tags"
  | "author"
  | "avatar"
  | "likes"
>;
