import { autorun, when } from "mobx";
import { session } from "../api/Session";
import { destroyDmArchive } from "../chat/destroyDmArchive";
import { bestEffort } from "../kernel/bestEffort";
import { preferenceStore } from "../platform/preferenceStore";
import { LASTING } from "../saved/lasting";
import { unsentWords } from "../saved/unsentWords";
import { GStorage } from "../storage/GStorage";
import { ownedKey } from "../storage/owned";
import { clearOwnCopies } from "../upload/clearOwnCopies";

/** The preference with the id of the user whose pictures may be on this device. */
const OWNER = "pictures_owner";

/**
 * Deletes the data of a user who signs out, so that others can't read it. Drafts, scripts and other data that
 * the server doesn't have stay. All pictures are deleted, since those from chats lie among the others. When a
 * login only expires, all data stays, as some messages may not be sent yet. If another user then signs in,
 * the pictures are deleted.
 */
export function forgetOnSignOut(): void {
  session.signOuts.listen((accountId) => {
    preferenceStore.remove(OWNER);
    bestEffort(destroyDmArchive(accountId));
    bestEffort(forgetEntries(accountId));
    forgetPictures();
  });
  takeOver();
  session.onPersonChange(takeOver);
}

function takeOver(): void {
  const id = session.currentUser?.id;
  if (id) bestEffort(unsentWords.adopt(id));
  const former = preferenceStore.getText(OWNER);
  if (!id || id === former) return;
  preferenceStore.set(OWNER, id);
  if (former) forgetPictures();
}

/**
 * Deletes the account's entries, including those that running requests still add. Scripts are stored
 * elsewhere.
 */
async function forgetEntries(accountId: string): Promise<void> {
  const { historyword, localCache, userInfo } = GStorage;
  const lasting = LASTING.map((name) => ownedKey(name, accountId));
  const isGoing = (key: string) => key.includes(ownedKey("", accountId)) && !lasting.includes(key);
  bestEffort(userInfo.clear());

  const isSignedIn = () => session.currentUser?.id === accountId;
  await when(() => !isSignedIn());
  const stop = autorun(() => {
    // The user has signed in again, and taken over what they wrote as a guest.
    if (isSignedIn()) return;
    for (const box of [localCache, historyword]) bestEffort(box.forget(box.keys().filter(isGoing)));
  });
  await when(isSignedIn);
  stop();
}

function forgetPictures(): void {
  bestEffort(clearOwnCopies());
  bestEffort(import("../media/appCache").then(({ appCache }) => appCache.clear()));
}
