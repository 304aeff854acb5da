import { deleteSurely, isListed } from "../../api/deleteSurely";
import { perform } from "../../api/request";
import type { Decision } from "../../kernel/Decision";
import { lostPosts } from "../lostPosts";
import { forgetPost } from "./postById";
import { getOwnPosts } from "./works";

/** The most posts that the server deletes in one request. */
const MOST = 100;

/** If a request fails, some of the posts may be deleted already. */
export async function deletePosts(postIds: readonly string[], decision: Decision): Promise<void> {
  for (let from = 0; from < postIds.length; from += MOST) {
    const post_id_list = postIds.slice(from, from + MOST);
    // Each request needs a key of its own, or the server would refuse the later ones.
    const options = { body: { post_id_list }, once: `${decision}-${from}` };
    await deleteSurely(
      () => perform("POST", "/api/v1/newPost/remove", options),
      () => isListed(getOwnPosts, ({ id }) => post_id_list.includes(id)),
    );
    for (const postId of post_id_list) {
      forgetPost(postId);
      lostPosts.send(postId);
    }
  }
}
