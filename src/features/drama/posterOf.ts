import { coverOf, type Post } from "../../posts/Post";

/** The picture that stands for the video until it moves. */
export const posterOf = (post: Post) => post.homeVideoCoverUrl || coverOf(post);
