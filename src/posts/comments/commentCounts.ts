/*
 * Shares the latest known comment count of each post between views. A learned count, even 0, wins
 * over the post's own, until another person signs in.
 */
import { action, observable } from "mobx";
import { session } from "../../api/Session";
import type { Post } from "../Post";

const counts = observable.map<string, number>();
session.onPersonChange(() => counts.clear());

/** `comments`, which came with the post, may be outdated. */
export function commentCountOf({ id, comments }: Pick<Post, "id" | "comments">): number {
  return counts.get(id) ?? comments;
}

export const learnCommentCount = action((postId: string, count: number) => {
  counts.set(postId, count);
});
