import { session } from "../api/Session";
import { destroyDmArchive } from "../chat/destroyDmArchive";
import { bestEffort } from "../kernel/bestEffort";
import { ownCopies } from "../upload/ownCopies";

/**
 * Whoever signs out leaves no direct messages behind, nor pictures: those of chats lie among the others,
 * and what was published leaves the files that it was made from.
 * With a login that has run out they stay: some messages may not have been sent yet.
 */
export function forgetOnSignOut(): void {
  session.signOuts.listen((accountId) => {
    bestEffort(destroyDmArchive(accountId));
    bestEffort(ownCopies.clear());
    bestEffort(forgetPictures());
  });
}

async function forgetPictures(): Promise<void> {
  const { appCache } = await import("../media/appCache");
  await appCache.clear();
}
