/**
 * What this phone alone knows of its people. It lasts beyond a logout, and shows only to whom it belongs. All else
 * that is kept under somebody's name can be had from the server again, and goes.
 */
export const LASTING = [
  "post_drafts",
  "held_post_drafts",
  "publish_queue",
  "published_drafts",
  "published_videos",
  "cart_items",
  "open_orders",
  "paid_memberships",
  "bought_scripts",
  "offered_scripts",
  "reportedPostIds",
  "follow_dismissed_recommend_users_v1",
  "new_fans_dismissed_recommend_users_v1",
  "checkInAutoPopupDate",
] as const;

/** Whoever adds a list decides by its name whether it lasts. */
export type ListName = (typeof LASTING)[number] | `cached_${string}`;
