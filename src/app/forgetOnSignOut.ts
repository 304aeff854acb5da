import { session } from "../api/Session";
import { destroyDmArchive } from "../chat/destroyDmArchive";
import { bestEffort } from "../kernel/bestEffort";
import { ImageCacheManager } from "../media/ImageCacheManager";
import { ownCopies } from "../upload/ownCopies";

/**
 * Whoever signs out leaves no direct messages behind, nor pictures: those of chats lie among the others.
 * With a login that has run out they stay: some messages may not have been sent yet.
 */
export function forgetOnSignOut(): void {
  session.signOuts.listen((accountId) => {
    bestEffort(destroyDmArchive(accountId));
    bestEffort(ownCopies.clear());
    bestEffort(ImageCacheManager.clearCache());
  });
}
