import { session } from "../../api/Session";
import { pages } from "../../kernel/PageStack";

/** Opens somebody's page, or one's own. */
export function openPersonPage(userId: string): void {
  if (!userId) return;
  const isOwn = userId === session.currentUser?.id;
  const location = `/other-person-home?userId=${encodeURIComponent(userId)}`;
  void pages.open(isOwn ? "/my/profile" : location);
}
