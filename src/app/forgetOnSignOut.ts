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

/** Whose pictures may lie on this device. */
const OWNER = "pictures_owner";

/**
 * Whoever signs out leaves nothing on the phone that others could read, but for what lasts: drafts and scripts,
 * and what else the server doesn't have. All pictures go, since those of chats lie among the others, and what was
 * published leaves the files that it was made from. After a login that has run out, everything stays, as some
 * messages may not have been sent yet; but nobody else who signs in finds the pictures.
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

/** Also what is still on its way from the server. Scripts lie in a box of their own. */
async function forgetEntries(accountId: string): Promise<void> {
  const { historyword, localCache, userInfo } = GStorage;
  const lasting = LASTING.map((name) => ownedKey(name, accountId));
  const isGoing = (key: string) => key.includes(ownedKey("", accountId)) && !lasting.includes(key);
  bestEffort(userInfo.clear());

  const isSignedIn = () => session.currentUser?.id === accountId;
  await when(() => !isSignedIn());
  const stop = autorun(() => {
    // Back again, they have taken over what they wrote as a guest.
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
