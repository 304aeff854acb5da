import { observable } from "mobx";
import { session } from "../../api/Session";
import type { Post } from "../Post";

/** By post, as the newest look into its comments found it. */
const counts = observable.map<string, number>();
session.onPersonChange(() => counts.clear());

/** How many comments a post has, the same on every screen: its record stays as it was loaded. */
export function commentCountOf({ id, comments }: Pick<Post, "id" | "comments">): number {
  return counts.get(id) ?? comments;
}

export function learnCommentCount(postId: string, count: number): void {
  counts.set(postId, count);
}
