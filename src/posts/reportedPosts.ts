/*
 * Remembers which posts the user has reported and filters them out of lists. A report first stores
 * the id and announces it through `lostPosts`, and only then goes to the server.
 */
import { session } from "../api/Session";
import { request } from "../api/request";
import { bestEffort } from "../kernel/bestEffort";
import { GStorage } from "../storage/GStorage";
import { ownedKey } from "../storage/owned";
import { lostPosts } from "./lostPosts";

/**
 * Worked out at each use, since the signed-in user can change while the app runs.
 */
const key = () => ownedKey("reportedPostIds", session.currentUser?.id);

const reportedIds = () => GStorage.localCache.get<string[]>(key(), []);

/** The post stays hidden even if the report fails. */
export async function reportPost(
  postId: string,
  reason: string,
  description: string,
): Promise<void> {
  addReportedPostId(postId);
  const body = { post_id: postId, reason, description: description.trim() };
  await request("POST", "/api/v1/newPost/report", { body });
}

function addReportedPostId(postId: string): void {
  const id = postId.trim();
  // A repeated report stops here, so the id is neither stored nor announced twice, but
  // `reportPost` still sends its request.
  if (!id || reportedIds().includes(id)) return;
  bestEffort(GStorage.localCache.change<string[]>(key(), (ids = []) => [...ids, id]));
  lostPosts.send(id);
}

export function withoutReported<T extends { readonly id: string }>(posts: readonly T[]): T[] {
  const reported = new Set(reportedIds());
  return posts.filter(({ id }) => !reported.has(id));
}
