import { session } from "../api/Session";

/** Another tab that still showed the former account starts afresh. */
export function shareLoginWithTabs(): void {
  const channel = new BroadcastChannel("login");
  channel.addEventListener("message", ({ data: userId }) => {
    if (userId !== session.currentUser?.id) window.location.reload();
  });
  session.onPersonChange(() => channel.postMessage(session.currentUser?.id));
}
