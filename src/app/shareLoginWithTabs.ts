import { session } from "../api/Session";
import { tabStore } from "../platform/preferenceStore";

/** Whose pages are open in this tab. */
const OWNER = "pages_owner";

/** Another tab that still showed the former account starts afresh. */
export function shareLoginWithTabs(): void {
  const channel = new BroadcastChannel("login");
  channel.addEventListener("message", ({ data: { userId, isSignOut } }) => {
    if (userId === session.currentUser?.id) return;
    if (isSignOut) forgetPages();
    window.location.reload();
  });
  session.signOuts.listen(() => channel.postMessage({ isSignOut: true }));
  session.onPersonChange(() => channel.postMessage({ userId: session.currentUser?.id }));

  // After a login that ran out, what somebody was writing waits for them, but nobody else gets it.
  const owner = tabStore.getText(OWNER);
  if (session.isAuthenticated && owner && owner !== session.currentUser?.id) forgetPages();
  rememberOwner();
  session.onPersonChange(rememberOwner);
}

function rememberOwner(): void {
  if (session.currentUser) tabStore.set(OWNER, session.currentUser.id);
}

/** A reload would bring back the pages that were open. An address just come to stays. */
function forgetPages(): void {
  if (history.state) history.replaceState(null, "", "/");
}
