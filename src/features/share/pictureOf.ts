import { isVideo, type Post, posterOf } from "../../posts/Post";

/** The picture that shows first: a video's own, or the first of several. */
export const pictureOf = (post: Post) =>
  isVideo(post) ? posterOf(post) : (post.imageUrls[0] ?? "");
