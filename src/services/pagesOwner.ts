import { tabStore } from "../platform/preferenceStore";
import { session } from "../api/Session";

const OWNER = "pages_owner";

/** The id of the person who was last signed in in this tab, if there was one. */
export const ownerOfPages = () => tabStore.getText(OWNER);

export function belongToAnother(owner: string | undefined): boolean {
  return session.isAuthenticated && owner !== undefined && owner !== session.currentUser?.id;
}

export function rememberOwner(): void {
  if (session.currentUser) tabStore.set(OWNER, session.currentUser.id);
}
