/** Values of `PUBLISH_SCOPE`: 0 circle, 1 home, 2 both. */
export const SCOPES = { home: [1, 2], circle: [0, 2] } as const;
/**
 * Follows the keys of `SCOPES`, so a feed added there is accepted here too.
 */
export type FeedName = keyof typeof SCOPES;

/**
 * Only describes the call and sends nothing. Without an argument, `tag_id` is undefined.
 */
export const streamCall = (tagId?: number) => ({
  path: "/api/v1/newPost/tag/post/list",
  body: {
    type_list: SCOPES.home,
    content_type_list: ["VIDEO"],
    order_by: "hot",
    tag_id: tagId,
    size: 20,
  },
});
