import { isUnknownCall } from "../../api/ApiError";
import { request } from "../../api/request";
import { now } from "../../kernel/clock";
import type { Decision } from "../../kernel/Decision";
import { deletePosts } from "../calls/deletePosts";
import { getOwnPosts } from "../calls/works";
import type { Post } from "../Post";

/** What identifies a sent post until its id is known. It is plain data, since the phone stores it. */
export interface Trace {
  readonly title: string;
  /** The address of the post's video or cover. */
  readonly fileUrl: string | undefined;
  /** When the post was first sent, by the server's clock. */
  readonly since: number;
  /** When sending the post last failed. */
  readonly until?: number | undefined;
}

export const DRAFT_IN_DOUBT = "已保存到草稿箱，但作品可能已经发布";

/** The tolerance for comparing times, since the server tells ages only in whole seconds. */
const SLACK_MS = 3000;

/** Deletes the post that was sent under the key `once`. Gives true only if the post is gone. */
export async function withdrawPost(
  once: string,
  trace: Trace | undefined,
  signal?: AbortSignal,
): Promise<boolean> {
  try {
    await request("POST", "/api/v1/newPost/withdraw", { body: { once }, signal });
    return true;
  } catch (failure) {
    if (!isUnknownCall(failure)) throw failure;
    return trace !== undefined && deleteArrived(trace, once as Decision);
  }
}

/** Deletes the posts that match the trace, for a sent post whose id is unknown. */
export async function deleteArrived(
  { title, fileUrl, since, until }: Trace,
  decision: Decision,
): Promise<boolean> {
  const alike = (await ownPostsSince(since)).filter(({ post }) => post.title === title);
  // Spares later posts with the same file, which the author may have published on purpose.
  const arrived = alike.filter(
    ({ post, at }) => shows(post, fileUrl) && at <= (until ?? now()) + SLACK_MS,
  );
  await deletePosts(
    arrived.map(({ post }) => post.id),
    decision,
  );
  return arrived.length > 0 || (until !== undefined && alike.length === 0);
}

const shows = ({ coverUrl, videoUrl, videoHisUrl }: Post, url = "") =>
  url !== "" && [coverUrl, videoUrl, videoHisUrl].includes(url);

export async function isOutSince(fileUrl: string, since: number): Promise<boolean> {
  return (await ownPostsSince(since)).some(({ post }) => shows(post, fileUrl));
}

export async function ownPostsSince(
  since: number,
  page = 1,
): Promise<{ post: Post; at: number }[]> {
  const { items, hasMore } = await getOwnPosts(page);
  // A post without a date counts as the newest, so that `deleteArrived` doesn't delete it.
  const recent = items
    .map((post) => ({ post, at: post.publishedAt?.getTime() ?? Infinity }))
    .filter(({ at }) => at >= since - SLACK_MS);
  const goesOn = hasMore && items.length > 0 && recent.length === items.length;
  return goesOn ? [...recent, ...(await ownPostsSince(since, page + 1))] : recent;
}
