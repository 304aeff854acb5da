import type { Post } from "../../posts/Post";
import { formatAge } from "../../ui/format/formatAge";

/** How long ago the post was made, in days also when that is long ago. */
export function ageOf({ createdAt, secondDiff }: Pick<Post, "createdAt" | "secondDiff">): string {
  const sinceCreated = createdAt ? (Date.now() - createdAt.getTime()) / 1000 : 0;
  return formatAge(secondDiff ?? sinceCreated);
}
