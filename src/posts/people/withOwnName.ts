import { session } from "../../api/Session";
import { ownFace } from "../../services/ownFace";
import type { Person } from "../../api/Person";

export function withOwnName<Work extends { readonly author: Person }>(work: Work): Work {
  const { author } = work;
  if (author.name || !author.id || author.id !== session.currentUser?.id) return work;
  const { name, avatarUrl } = ownFace("我");
  return { ...work, author: { ...author, name, avatarUrl: author.avatarUrl || avatarUrl } };
}
