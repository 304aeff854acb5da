/*
 * Builds the events for what a person does to a post, without sending them. Each builder picks an
 * event name and hands the post to `eventFor`, which lays out the parameters. The toggles take the
 * state from before the tap, so `wasLiked` being true gives "unlike".
 */
import type { AnalyticsEventName, AnalyticsEventTrackParams } from "../../api/analytics";

/** A video, a long article, or pictures. */
export type AnalyticsContentType = "video" | "image_text" | "image_set";

interface Content {
  readonly postId: string;
  /** Empty where only the post's id is known. */
  readonly contentType: AnalyticsContentType | "";
  readonly tagId?: string;
  readonly tagName?: string;
}

export const AnalyticsContentInteraction = {
  forLikeToggle: (content: Content, wasLiked: boolean) =>
    eventFor(wasLiked ? "unlike" : "like", content),

  forCollectToggle: (content: Content, wasCollected: boolean) =>
    eventFor(wasCollected ? "uncollect" : "collect", content),

  /** A new comment has no id yet. */
  forComment: (content: Content) => eventFor("comment", content, { comment_id: "" }),

  forCommentDelete: (content: Content, commentId: string) =>
    eventFor("comment_delete", content, { comment_id: commentId }),

  forShare: (content: Content) => eventFor("share", content),
};

function eventFor(
  eventName: AnalyticsEventName,
  { postId, contentType, tagId = "", tagName = "" }: Content,
  more?: Record<string, string>,
): AnalyticsEventTrackParams {
  // Tags that are not set go out as empty strings, so these four keys are there in each event.
  // `more` is spread last and would win over a key of the same name.
  const privateParams = {
    post_id: postId,
    content_type: contentType,
    tag_id: tagId,
    tag_name: tagName,
    ...more,
  };
  return { eventName, privateParams };
}
