import { action, observable } from "mobx";
import { session } from "../../api/Session";
import type { Post } from "../Post";

/** By post, as the newest list of posts or look into its comments had it. */
const counts = observable.map<string, number>();
session.onPersonChange(() => counts.clear());

/** How many comments a post has, the same on every screen: its record stays as it was loaded. */
export function commentCountOf({ id, comments }: Pick<Post, "id" | "comments">): number {
  return counts.get(id) ?? comments;
}

export const learnCommentCount = action((postId: string, count: number) => {
  counts.set(postId, count);
});
