import { request } from "../../api/request";
import { bestEffort } from "../../kernel/bestEffort";
import { GStorage } from "../../storage/GStorage";
import { lostPosts } from "../lostPosts";

const KEY = "reportedPostIds";

const reportedIds = () => GStorage.localCache.get<string[]>(KEY, []);

/** Hides the post on this device at once, then tells the server. Rejects when only that failed. */
export async function reportPost(
  postId: string,
  reason: string,
  description: string,
): Promise<void> {
  addReportedPostId(postId);
  const body = { post_id: postId, reason, description: description.trim() };
  await request("POST", "/api/v1/newPost/report", { body });
}

export function addReportedPostId(postId: string): void {
  const id = postId.trim();
  if (!id || reportedIds().includes(id)) return;
  // Hidden until the page closes, should the disk be full.
  bestEffort(GStorage.localCache.change<string[]>(KEY, (ids = []) => [...ids, id]));
  lostPosts.send(id);
}

/** For everything that comes from the server or from a cache. */
export function withoutReported<T extends { readonly id: string }>(posts: readonly T[]): T[] {
  const reported = new Set(reportedIds());
  return posts.filter(({ id }) => !reported.has(id));
}
