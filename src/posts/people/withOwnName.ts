import { hostedLogin } from "../../api/HostedLogin";
import { session } from "../../api/Session";
import type { Post } from "../Post";

/** The server may leave out who wrote one's own posts. */
export function withOwnName(post: Post): Post {
  const { author } = post;
  if (author.name || !author.id || author.id !== session.currentUser?.id) return post;
  const { name, avatar_url } = hostedLogin.currentSession?.user.user_metadata ?? {};
  const avatarUrl = author.avatarUrl || String(avatar_url ?? "");
  return { ...post, author: { ...author, name: String(name || "我"), avatarUrl } };
}
