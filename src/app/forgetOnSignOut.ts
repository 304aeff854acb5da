import { session } from "../api/Session";
import { destroyDmArchive } from "../chat/destroyDmArchive";
import { bestEffort } from "../kernel/bestEffort";
import { preferenceStore } from "../platform/preferenceStore";
import { SearchHistoryStore } from "../saved/SearchHistoryStore";
import { Unsent } from "../saved/Unsent";
import { ownCopies } from "../upload/ownCopies";

/** Whose pictures may lie on this device. */
const OWNER = "pictures_owner";

/**
 * Whoever signs out leaves nothing behind that others could read: no direct messages, no words that they
 * haven't sent or have searched for, and no pictures. Those of chats lie among the others, and what was
 * published leaves the files that it was made from. With a login that has run out they stay, as some messages
 * may not have been sent yet; but nobody else who signs in finds the pictures.
 */
export function forgetOnSignOut(): void {
  session.signOuts.listen((accountId) => {
    preferenceStore.remove(OWNER);
    bestEffort(destroyDmArchive(accountId));
    bestEffort(Unsent.forget(accountId));
    bestEffort(SearchHistoryStore.forget(accountId));
    forgetPictures();
  });
  takeOver();
  session.onPersonChange(takeOver);
}

function takeOver(): void {
  const id = session.currentUser?.id;
  if (id) bestEffort(Unsent.adopt(id));
  const former = preferenceStore.getText(OWNER);
  if (!id || id === former) return;
  preferenceStore.set(OWNER, id);
  if (former) forgetPictures();
}

function forgetPictures(): void {
  bestEffort(ownCopies.clear());
  bestEffort(import("../media/appCache").then(({ appCache }) => appCache.clear()));
}
