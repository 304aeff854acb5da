import { isUnknownCall } from "../../api/ApiError";
import { request } from "../../api/request";
import { now } from "../../kernel/clock";
import type { Decision } from "../../kernel/Decision";
import { deletePosts } from "../calls/deletePosts";
import { getOwnPosts } from "../calls/works";
import type { Post } from "../Post";

/** What a post is known by while nobody has heard its id. Plain data. */
export interface Trace {
  readonly title: string;
  /** Its video, or else its cover. */
  readonly fileUrl: string | undefined;
  /** When it was first sent, by the phone's clock. */
  readonly since: number;
  /** When the last try failed; missing while one may be under way. */
  readonly until?: number | undefined;
}

export const DRAFT_IN_DOUBT = "已保存到草稿箱，但作品可能已经发布";

/** Ages come in whole seconds, and take a moment to arrive. */
const SLACK_MS = 3000;

/** Takes back what the request with that key has published. Tells whether it is certain that nobody sees it. */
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
    // Its author has taken it back, perhaps before a reload: the key is what is left of their decision.
    return trace !== undefined && deleteArrived(trace, once as Decision);
  }
}

/**
 * Any server can delete what has arrived, though not stop what is still on its way. Tells whether it is
 * certain that nobody sees it.
 */
export async function deleteArrived(
  { title, fileUrl, since, until }: Trace,
  decision: Decision,
): Promise<boolean> {
  const alike = (await ownPostsSince(since)).filter(({ post }) => post.title === title);
  // The same work may have been published once more, on purpose.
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

/** Whether the signed-in person has published that file lately, as any server can tell. */
export async function isOutSince(fileUrl: string, since: number): Promise<boolean> {
  return (await ownPostsSince(since)).some(({ post }) => shows(post, fileUrl));
}

export async function ownPostsSince(
  since: number,
  page = 1,
): Promise<{ post: Post; at: number }[]> {
  const { items, hasMore } = await getOwnPosts(page);
  // A post of unknown age counts as the newest: it stays in this list, and `deleteArrived` spares it.
  const recent = items
    .map((post) => ({ post, at: post.publishedAt?.getTime() ?? Infinity }))
    .filter(({ at }) => at >= since - SLACK_MS);
  const goesOn = hasMore && items.length > 0 && recent.length === items.length;
  return goesOn ? [...recent, ...(await ownPostsSince(since, page + 1))] : recent;
}
