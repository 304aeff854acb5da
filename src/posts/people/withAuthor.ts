/*
 * Fills the gaps in a post's author from a person who is already known, and returns a copy.
 */
import type { KnownPerson } from "../../api/Person";
import type { Post } from "../Post";

/** Adds what a post lacks of its author. */
export function withAuthor(post: Post, { id, name = "", avatarUrl = "" }: KnownPerson): Post {
  // The post's own values win. `||` is used so that an empty text counts as missing too.
  const { author } = post;
  return {
    ...post,
    userId: post.userId || id,
    author: {
      ...author,
      id: author.id || id,
      name: author.name || name,
      avatarUrl: author.avatarUrl || avatarUrl,
    },
  };
}
