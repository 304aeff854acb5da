/*
 * Removes an account's data from the device when it signs out, and clears the media cache when
 * another person takes over. The preference store remembers whose pictures the cache holds, which
 * also covers a change of person without a sign-out.
 */
import { autorun, when } from "mobx";
import { session } from "../api/Session";
import { destroyDmArchive } from "../chat/destroyDmArchive";
import { bestEffort } from "../kernel/bestEffort";
import { preferenceStore } from "../platform/preferenceStore";
import { LASTING } from "../saved/lasting";
import { unsentWords } from "../saved/unsentWords";
import { GStorage } from "../storage/GStorage";
import { ownedKey } from "../storage/owned";

const OWNER = "pictures_owner";

/** The user's scripts, searches and the `LASTING` entries stay on this device. */
export function forgetOnSignOut(): void {
  session.signOuts.listen((accountId) => {
    // The cache is cleared below, so it belongs to nobody now.
    preferenceStore.remove(OWNER);
    bestEffort(destroyDmArchive(accountId));
    bestEffort(forgetEntries(accountId));
    clearCache();
  });
  takeOver();
  session.onPersonChange(takeOver);
}

function takeOver(): void {
  const id = session.currentUser?.id;
  if (id) bestEffort(unsentWords.adopt(id));
  const former = preferenceStore.getText(OWNER);
  // Without a user the owner stays noted, so someone whose login ran out finds the cache intact on
  // return.
  if (!id || id === former) return;
  preferenceStore.set(OWNER, id);
  if (former) clearCache();
}

/** Goes on until the user signs in again, since running requests may add more entries. */
async function forgetEntries(accountId: string): Promise<void> {
  const { localCache, userInfo } = GStorage;
  const lasting = LASTING.map((name) => ownedKey(name, accountId));
  // With the slash, "12" isn't found in "123".
  const isGoing = (key: string) =>
    `${key}/`.includes(`${ownedKey("", accountId)}/`) && !lasting.includes(key);
  bestEffort(userInfo.clear());

  const isSignedIn = () => session.currentUser?.id === accountId;
  // The signal may come while the account is still the current user, and deleting must wait until
  // it isn't.
  await when(() => !isSignedIn());
  // Runs again whenever the keys change, which catches entries that are stored late.
  const stop = autorun(() => {
    if (!isSignedIn()) bestEffort(localCache.forget(localCache.keys().filter(isGoing)));
  });
  bestEffort(import("../upload/ownCopies").then(({ ownCopies }) => ownCopies.forget(accountId)));
  await when(isSignedIn);
  stop();
}

function clearCache(): void {
  bestEffort(import("../media/appCache").then(({ appCache }) => appCache.clear()));
}
