/**
 * The build copies this function into an inline script of `index.html`, so it must use nothing from outside.
 */
export const postCall = (postId: string) => ({
  path: "/api/v1/newPost/info",
  body: { post_id: postId },
});
