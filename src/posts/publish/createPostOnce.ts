import { ApiError } from "../../api/ApiError";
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
  if (firstTriedAt !== undefined && !(await isThere(id, firstTriedAt)))
    throw new DeletedSinceError();
  return id;
}

async function isThere(post_id: string, since: number): Promise<boolean> {
  try {
    await request("POST", "/api/v1/newPost/info", { body: { post_id } });
    return true;
  } catch (failure) {
    if (!(failure instanceof ApiError) || failure.status !== 404) throw failure;
    return (await ownPostsSince(since)).some(({ post }) => post.id === post_id);
  }
}
