/*
 * Keeps the login in step between tabs over a broadcast channel, where `true` says that a session
 * was deleted and `false` that its store changed. A tab whose pages belong to another person is
 * sent back to the root.
 */
import { belongToAnother, ownerOfPages, rememberOwner } from "../services/pagesOwner";
import { session } from "../api/Session";
import { pages } from "../kernel/PageStack";

export function shareLoginWithTabs(): void {
  const channel = new BroadcastChannel("login");
  channel.addEventListener("message", ({ data: isDeletion }) => {
    if (!isDeletion) void takeUpLogin();
    else if (session.isAuthenticated) window.location.replace("/");
  });
  session.deletions.listen(() => channel.postMessage(true));
  session.storeChanges.listen(() => channel.postMessage(false));

  if (history.state && belongToAnother(ownerOfPages())) history.replaceState(null, "", "/");
  rememberOwner();
  session.onPersonChange(rememberOwner);
}

async function takeUpLogin(): Promise<void> {
  // Read before the wait, since a change of person during it runs `rememberOwner`, after which the
  // old owner can't be compared.
  const owner = ownerOfPages();
  await session.restoreV2AccessToken();
  if (belongToAnother(owner)) window.location.replace("/");
  else if (session.isAuthenticated) leaveLogin();
}

function leaveLogin(): void {
  const login = pages.entries.find(({ content }) => content.route === "/login");
  if (!login) return;
  if (pages.entries.length > 1) pages.remove(login);
  else pages.reset("/");
}
