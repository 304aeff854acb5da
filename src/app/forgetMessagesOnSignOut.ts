import { session } from "../api/Session";
import { destroyDmArchive } from "../chat/destroyDmArchive";
import { bestEffort } from "../kernel/bestEffort";

/**
 * Whoever signs out leaves no direct messages behind. With a login that has run out they stay: some may
 * not have been sent yet.
 */
export function forgetMessagesOnSignOut(): void {
  session.signOuts.listen((accountId) => bestEffort(destroyDmArchive(accountId)));
}
