import { ApiError } from "../../api/ApiError";
import { request } from "../../api/request";
import { createPost, type NewPost, type Sending, TAKEN_BACK } from "./createPost";
import { ownPostsSince } from "./withdrawPost";

/** The post was out, and its author has deleted it. As with a withdrawn key, another try needs a new one. */
export class DeletedSinceError extends ApiError {
  constructor() {
    super("作品已被删除", 409, { error: TAKEN_BACK });
  }
}

/**
 * Publishes a post that may be out since an earlier try. The server answers for that one, also where its
 * author has deleted it meanwhile.
 */
export async function createPostOnce(
  post: NewPost,
  sending: Sending,
  firstTriedAt: number | undefined,
): Promise<void> {
  const id = await createPost(post, sending);
  if (firstTriedAt !== undefined && !(await isThere(id, firstTriedAt)))
    throw new DeletedSinceError();
}

/** One that waits for its review may show only among its author's own. */
async function isThere(post_id: string, since: number): Promise<boolean> {
  try {
    await request("POST", "/api/v1/newPost/info", { body: { post_id } });
    return true;
  } catch (failure) {
    if (!(failure instanceof ApiError) || failure.status !== 404) throw failure;
    return (await ownPostsSince(since)).some(({ post }) => post.id === post_id);
  }
}
