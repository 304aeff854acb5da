import { observable, reaction } from "mobx";
import { session } from "../api/Session";
import { bestEffort } from "../kernel/bestEffort";
import { GStorage } from "../storage/GStorage";
import { ownedKey } from "../storage/owned";

/** What somebody is writing, as the controller of their page has it. */
export interface Writing<Content> {
  /** Plain data; none while nothing could be lost. */
  readonly unsent: Content | undefined;
  /** Meanwhile other pages begin without it. Should that fail or the app end, it is there again. */
  readonly isSending?: boolean;
  /** Takes up what was written before or in another tab; none once it was sent there. */
  resume(content: Content | undefined): void;
}

const folderOf = (owner: string | undefined) => `${ownedKey("unsent", owner)}/`;
const keysIn = (folder: string) =>
  GStorage.localCache.keys().filter((key) => key.startsWith(folder));

/** The keys of what is on its way. */
const leaving = observable.set<string>();

/** What people have begun to write, until it is sent or emptied, or its writer signs out. */
export const unsent = {
  /**
   * Keeps every stroke, until the returned function is called. All that are open at a place show the same.
   *
   *     this.scope.add(unsent.keep(() => `chat/${peerId}`, this));
   */
  keep<Content>(place: () => string, writing: Writing<Content>): () => void {
    const keyNow = () => folderOf(session.ownerId) + place();
    let key = keyNow();
    let sentFrom = key;
    /** What both the page and the phone have, as far as they have been compared. */
    let known: string | undefined;
    let isClosed = false;
    const isElsewhere = () => leaving.has(keyNow()) && !writing.isSending;

    const look = () => ({
      present: keyNow(),
      written: JSON.stringify(writing.unsent),
      kept: isElsewhere() ? undefined : textAt(place()),
    });

    function follow({ present, written, kept }: ReturnType<typeof look>) {
      if (written !== known) {
        known = written;
        if (isElsewhere()) leaving.delete(key);
        // Where it was written: sending the first words may have given the page another place.
        bestEffort(GStorage.localCache.put(key, writing.unsent));
        if (present === key) return;
      }
      key = present;
      if (kept === known) return;
      known = kept;
      writing.resume(kept === undefined ? undefined : JSON.parse(kept));
    }

    function followSending(isSending = false) {
      if (isSending) leaving.add((sentFrom = key));
      else leaving.delete(sentFrom);
      if (isClosed) end();
    }

    // At once: inside an action a reaction would wait for its end.
    follow(look());
    const stops = [reaction(look, follow), reaction(() => writing.isSending, followSending)];
    const end = () => stops.forEach((stop) => stop());

    return () => {
      isClosed = true;
      // Whoever leaves while it is being sent finds it again if that fails.
      if (!writing.isSending) end();
    };
  },

  /** For whoever logs in: what they wrote before is theirs. */
  async adopt(owner: string): Promise<void> {
    const folder = folderOf(undefined);
    for (const key of keysIn(folder)) {
      const own = folderOf(owner) + key.slice(folder.length);
      await GStorage.localCache.changeAll([own, key], ([former, written]) => [written ?? former]);
    }
  },

  forget: (owner: string): Promise<void> => GStorage.localCache.deleteAll(keysIn(folderOf(owner))),
};

/** Until an account takes a guest's words over, they go before its own: they are newer. */
function textAt(place: string): string | undefined {
  const { localCache } = GStorage;
  const byGuest = localCache.get(folderOf(undefined) + place);
  return JSON.stringify(byGuest ?? localCache.get(folderOf(session.ownerId) + place));
}
