/*
 * Puts the signed-in person's name on their own work if its author has none.
 */
import { isMe } from "../../api/isMe";
import { ownFace } from "../../services/ownFace";
import type { Person } from "../../api/Person";

export function withOwnName<Work extends { readonly author: Person }>(work: Work): Work {
  const { author } = work;
  // Returns the same object if there is nothing to add, so no needless copy is made.
  if (author.name || !isMe(author.id)) return work;
  const { name, avatarUrl } = ownFace("我");
  return { ...work, author: { ...author, name, avatarUrl: author.avatarUrl || avatarUrl } };
}
