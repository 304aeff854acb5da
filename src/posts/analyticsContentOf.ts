/*
 * Names a post's kind for analytics: a video comes first, whatever `isLongArticle` says, then long
 * articles, and the rest are picture sets.
 */
import type { AnalyticsContentType } from "../services/analytics/AnalyticsContentInteraction";
import { isVideo, type Post } from "./Post";

export type AnalysedPost = Pick<Post, "id" | "contentType" | "isLongArticle">;

export function analyticsContentOf(post: AnalysedPost) {
  return { postId: post.id, contentType: typeOf(post) };
}

function typeOf(post: AnalysedPost): AnalyticsContentType {
  if (isVideo(post)) return "video";
  return post.isLongArticle ? "image_text" : "image_set";
}
