/*
 * Picks one picture to stand for a post, or "" for a post without any.
 */
import { isVideo, picturesOf, type Post, posterOf } from "../../posts/Post";

export const pictureOf = (post: Post) =>
  isVideo(post) ? posterOf(post) : (picturesOf(post)[0] ?? "");
