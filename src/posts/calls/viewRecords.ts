import { perform } from "../../api/request";
import { session } from "../../api/Session";
import type { VideoFeedVisit } from "../openPost";
import { isPublished, type Post } from "../Post";

const VIEW_SOURCE = { elsewhere: 0, home: 1, circle: 2 } as const;

type Origin = Omit<VideoFeedVisit, "post">;

function viewSourceOf({ isFromCircle, place }: Origin): number {
  if (isFromCircle) return VIEW_SOURCE.circle;
  return place?.position.startsWith("tab_home") ? VIEW_SOURCE.home : VIEW_SOURCE.elsewhere;
}

const WATCHED = 3;
const SKIPPED = 2;
/** A video counts as watched once this position is reached. In a shorter video, a third is enough. */
const WATCHED_MS = 15_000;

/** The values of `view_status_task`, which count for the daily tasks. */
const FIVE_SECONDS = 4;
const ALMOST_ALL = 5;

export async function addUserViewRecord(post: Post, visit: Origin): Promise<void> {
  if (!session.isAuthenticated || !isPublished(post) || visit.isKnown) return;
  const body = { post_id: post.id, source: viewSourceOf(visit) };
  await perform("POST", "/api/v1/newPost/add/user/view", { body });
}

/** Both times are in milliseconds. An unknown duration is 0. */
export async function recordViewStatus(
  postId: string,
  furthest: number,
  duration: number,
): Promise<void> {
  if (!session.isAuthenticated) return;
  const enough = duration > WATCHED_MS ? WATCHED_MS : duration / 3;
  const body = {
    post_id: postId,
    view_status: duration > 0 && furthest >= enough ? WATCHED : SKIPPED,
    view_status_task: taskFor(furthest, duration),
  };
  await perform("POST", "/api/v1/newPost/record/view/status", { body });
}

function taskFor(furthest: number, duration: number): number | undefined {
  if (duration > 0 && furthest >= 0.9 * duration) return ALMOST_ALL;
  return furthest >= 5000 ? FIVE_SECONDS : undefined;
}
