import type { Post } from "../../posts/Post";
import { formatFollowFeedTime } from "../../ui/format/formatFollowFeedTime";

const DAY_SECONDS = 24 * 60 * 60;

/** How long ago the post was made, in days also when that is long ago. */
export function ageOf({ createdAt, secondDiff }: Pick<Post, "createdAt" | "secondDiff">): string {
  const sinceCreated = createdAt ? (Date.now() - createdAt.getTime()) / 1000 : 0;
  const seconds = secondDiff ?? sinceCreated;
  return formatFollowFeedTime(undefined, seconds) || `${Math.floor(seconds / DAY_SECONDS)}天前`;
}
