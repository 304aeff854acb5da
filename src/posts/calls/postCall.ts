/** The call for one post. */
export const postCall = (postId: string) => ({
  path: "/api/v1/newPost/info",
  body: { post_id: postId },
});
