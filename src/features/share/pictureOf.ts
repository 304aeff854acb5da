import { isVideo, type Post, posterOf } from "../../posts/Post";

export const pictureOf = (post: Post) =>
  isVideo(post) ? posterOf(post) : (post.imageUrls[0] ?? "");
