import { session } from "../api/Session";
import { destroyDmArchive } from "../chat/destroyDmArchive";
import { bestEffort } from "../kernel/bestEffort";

/** Whoever signs out leaves no direct messages behind. Another login in their place changes nothing for them. */
export function forgetMessagesOnSignOut(): void {
  let accountId = session.currentUser?.id;
  session.onPersonChange(() => {
    const former = accountId;
    accountId = session.currentUser?.id;
    if (former && !accountId) bestEffort(destroyDmArchive(former));
  });
}
