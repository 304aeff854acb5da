import { session } from "../../api/Session";
import { ownFace } from "../../services/ownFace";
import type { Post } from "../Post";

/** The server may leave out who wrote one's own posts. */
export function withOwnName(post: Post): Post {
  const { author } = post;
  if (author.name || !author.id || author.id !== session.currentUser?.id) return post;
  const { name, avatarUrl } = ownFace("我");
  return { ...post, author: { ...author, name, avatarUrl: author.avatarUrl || avatarUrl } };
}
