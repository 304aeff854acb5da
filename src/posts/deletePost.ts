/*
 * Deletes one post and, only once the request has succeeded, forgets its copy and announces the
 * loss.
 */
import { request, segment } from "../api/request";
import { lostPosts } from "./lostPosts";
import { forgetPost } from "./postById";

/** Deletes a post of one's own. */
export async function deletePost(postId: string): Promise<void> {
  await request("DELETE", `/api/v1/posts/${segment(postId)}`);
  forgetPost(postId);
  lostPosts.send(postId);
}
