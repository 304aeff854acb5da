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

/** Nobody has logged in between a guest and the next account, so the words are the same person's. */
function textAt(place: string): string | undefined {
  const { localCache } = GStorage;
  const byGuest = localCache.get(folderOf(undefined) + place);
  return JSON.stringify(byGuest ?? localCache.get(folderOf(session.ownerId) + place));
}

/** The places whose words are on their way. */
const leaving = observable.set<string>();

/** What people have begun to write, until it is sent or emptied, or its writer signs out. */
export const unsent = {
  /**
   * Keeps every stroke, until the returned function is called. All that are open at a place show the same.
   *
   *     this.scope.add(unsent.keep(() => `chat/${peerId}`, this));
   */
  keep<Content>(place: () => string, writing: Writing<Content>): () => void {
    let known: string | undefined;
    let isClosed = false;
    const isElsewhere = () => leaving.has(place()) && !writing.isSending;
    const find = () => (isElsewhere() ? undefined : textAt(place()));

    function take(text: string | undefined) {
      if (text === known) return;
      known = text;
      writing.resume(text === undefined ? undefined : JSON.parse(text));
    }

    function store(text: string | undefined) {
      if (text === known) return;
      known = text;
      if (isElsewhere()) leaving.delete(place());
      bestEffort(GStorage.localCache.put(folderOf(session.ownerId) + place(), writing.unsent));
    }

    function follow(isSending = false) {
      if (isSending) leaving.add(place());
      else leaving.delete(place());
      if (isClosed) end();
    }

    // At once: inside an action a reaction would wait for its end.
    take(find());
    const stops = [
      reaction(find, take),
      reaction(() => JSON.stringify(writing.unsent), store),
      reaction(() => writing.isSending, follow),
    ];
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
