import type { AnalyticsContentType } from "../services/analytics/AnalyticsContentInteraction";

export interface AnalysedPost {
  readonly id: string;
  /** Of a post or of its card. */
  readonly contentType: string;
  readonly isLongArticle: boolean;
}

/** What the records about a post name it by. */
export function analyticsContentOf({ id, contentType, isLongArticle }: AnalysedPost) {
  return { postId: id, contentType: typeOf(contentType, isLongArticle) };
}

function typeOf(contentType: string, isLongArticle: boolean): AnalyticsContentType {
  if (contentType.toLowerCase() === "video") return "video";
  return isLongArticle ? "image_text" : "image_set";
}
