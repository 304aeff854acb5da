import { ApiError, isGone } from "../../api/ApiError";
import { request } from "../../api/request";
import { createPost, type NewPost, type Sending, TAKEN_BACK } from "./createPost";
import { ownPostsSince } from "./withdrawPost";

/** Thrown if an earlier try had published the post, and its author has deleted it since. */
export class DeletedSinceError extends ApiError {
  constructor() {
    super("作品已被删除", 409, { error: TAKEN_BACK });
  }
}

export async function createPostOnce(
  post: NewPost,
  sending: Sending,
  firstTriedAt: number | undefined,
): Promise<string> {
  const id = await createPost(post, sending);
  if (firstTriedAt !== undefined && (await isDeleted(id, firstTriedAt)))
    throw new DeletedSinceError();
  return id;
}

/** Any doubt counts as "no", since a deleted post is published again. */
async function isDeleted(post_id: string, since: number): Promise<boolean> {
  try {
    await request("POST", "/api/v1/newPost/info", { body: { post_id } });
    return false;
  } catch (failure) {
    if (!isGone(failure)) return false;
    const own = await ownPostsSince(since).catch(() => undefined);
    return own?.every(({ post }) => post.id !== post_id) ?? false;
  }
}
