/*
 * Deletes several posts with a single request, then forgets and announces them one by one; if it
 * fails, none is announced.
 */
import { request } from "../api/request";
import { lostPosts } from "./lostPosts";
import { forgetPost } from "./postById";

/** Deletes posts of one's own. */
export async function deletePosts(postIds: readonly string[]): Promise<void> {
  await request("POST", "/api/v1/newPost/remove", { body: { post_id_list: postIds } });
  for (const postId of postIds) {
    forgetPost(postId);
    lostPosts.send(postId);
  }
}
