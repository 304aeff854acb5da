import { tabStore } from "../platform/preferenceStore";
import { session } from "../api/Session";

const OWNER = "pages_owner";

/** Whose pages are open in this tab, also after their login ran out. Nobody's are a guest's. */
export const ownerOfPages = () => tabStore.getText(OWNER);

/** Whether the pages of `owner` are nothing for whoever is signed in now. */
export function belongToAnother(owner: string | undefined): boolean {
  return session.isAuthenticated && owner !== undefined && owner !== session.currentUser?.id;
}

export function rememberOwner(): void {
  if (session.currentUser) tabStore.set(OWNER, session.currentUser.id);
}
