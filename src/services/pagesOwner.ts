import { tabStore } from "../platform/preferenceStore";
import { session } from "../api/Session";

const OWNER = "pages_owner";

/**
 * The id of the person whose pages are open in this tab, even after their login has expired. Undefined for a
 * guest's pages.
 */
export const ownerOfPages = () => tabStore.getText(OWNER);

/** Whether another person than `owner` is signed in, who mustn't see these pages. */
export function belongToAnother(owner: string | undefined): boolean {
  return session.isAuthenticated && owner !== undefined && owner !== session.currentUser?.id;
}

export function rememberOwner(): void {
  if (session.currentUser) tabStore.set(OWNER, session.currentUser.id);
}
