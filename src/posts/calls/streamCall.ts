/** Which posts belong there, by the numbers of `PUBLISH_SCOPE`. */
export const SCOPES = { home: [1, 2], circle: [0, 2] } as const;
export type Surroundings = keyof typeof SCOPES;

/** The call for hot videos, of one tag or of all. Without a page number the server mixes them anew each time. */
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
