/*
 * Tells the server that a post was shared, then has the app refresh that post. A failed call is
 * swallowed and gives an empty object, so sharing goes on without it.
 */
import { type SharedPost, sharePost } from "../../api/account";
import { AnalyticsContentInteraction } from "../../services/analytics/AnalyticsContentInteraction";
import { analyticsContentOf } from "../analyticsContentOf";
import { forgetPost } from "../calls/postById";
import { changedPosts } from "../changedPosts";
import type { Post } from "../Post";

/** Gives the link and texts from the server's answer, if any. */
export async function countShare(post: Post): Promise<Partial<SharedPost>> {
  const event = AnalyticsContentInteraction.forShare(analyticsContentOf(post));
  const shared = await sharePost(post.id, event).catch(() => undefined);
  if (!shared) return {};
  // Comes before the announcement, so that a listener that loads the post again doesn't get the
  // remembered one.
  forgetPost(post.id);
  changedPosts.send(post.id);
  return shared;
}
