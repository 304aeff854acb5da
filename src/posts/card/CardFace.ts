/*
 * Reduces a post to the fields a card needs. `PARTS` drives both the type and the copy, so they
 * can't drift apart.
 */
import type { Post } from "../Post";

const PARTS = [
  "id",
  "title",
  "coverUrl",
  "homeVideoCoverUrl",
  "imageUrls",
  "contentType",
  "isLongArticle",
  "isMadeByAi",
  "tags",
  "author",
  "likes",
] as const;

export type CardFace = Pick<Post, (typeof PARTS)[number]>;

export function faceOf(post: CardFace): CardFace {
  return Object.fromEntries(PARTS.map((part) => [part, post[part]])) as unknown as CardFace;
}
