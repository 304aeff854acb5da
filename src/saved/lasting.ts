/**
 * Entries that stay on the phone after a sign-out, because servers may not have them. Only the same account
 * sees them again.
 */
export const LASTING = [
  "post_drafts",
  "held_post_drafts",
  "publish_queue",
  "published_drafts",
  "published_videos",
  "cart_items",
  "open_orders",
  "unanswered_payments",
  "paid_memberships",
  "bought_scripts",
  "offered_scripts",
  "reportedPostIds",
  "follow_dismissed_recommend_users_v1",
  "new_fans_dismissed_recommend_users_v1",
  "checkInAutoPopupDate",
] as const;

/** The name of a list decides whether it outlasts a sign-out: "cached_" ones don't. */
export type ListName = (typeof LASTING)[number] | `cached_${string}`;
