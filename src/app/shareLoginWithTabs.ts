import { belongToAnother, ownerOfPages, rememberOwner } from "../services/pagesOwner";
import { session } from "../api/Session";
import { pages } from "../kernel/PageStack";

/**
 * Whoever signs in or out does so in all tabs. What somebody was writing in another one waits there until they are
 * back, but nobody else gets it.
 */
export function shareLoginWithTabs(): void {
  const channel = new BroadcastChannel("login");
  channel.addEventListener("message", ({ data: isDeletion }) => {
    if (!isDeletion) void takeUpLogin();
    else if (session.isAuthenticated) window.location.replace("/");
  });
  session.deletions.listen(() => channel.postMessage(true));
  session.storeChanges.listen(() => channel.postMessage(false));

  // A reload brings back the pages that were open. An address just come to stays.
  if (history.state && belongToAnother(ownerOfPages())) history.replaceState(null, "", "/");
  rememberOwner();
  session.onPersonChange(rememberOwner);
}

async function takeUpLogin(): Promise<void> {
  const owner = ownerOfPages();
  await session.restoreV2AccessToken();
  if (belongToAnother(owner)) window.location.replace("/");
  else if (session.isAuthenticated) leaveLogin();
}

/** Somebody has logged in elsewhere: what asked for it here can go on. */
function leaveLogin(): void {
  const login = pages.entries.find(({ content }) => content.route === "/login");
  if (!login) return;
  if (pages.entries.length > 1) pages.remove(login);
  else pages.reset("/");
}
