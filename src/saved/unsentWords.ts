import { isRecord } from "../kernel/RecordReader";
import { GStorage } from "../storage/GStorage";
import { ownedKey } from "../storage/owned";

/** Whether the words were sent to the AI, and are kept only in case it fails. */
export const isSent = (content: unknown): boolean => isRecord(content) && "run" in content;

const keysIn = (folder: string) =>
  GStorage.localCache.keys().filter((key) => key.startsWith(folder));

export const unsentWords = {
  folderOf: (owner: string | undefined) => `${ownedKey("unsent", owner)}/`,

  /**
   * Gives a guest's words to an account. They replace the account's own words at the same place.
   */
  async adopt(owner: string): Promise<void> {
    const folder = unsentWords.folderOf(undefined);
    for (const key of keysIn(folder)) {
      const own = unsentWords.folderOf(owner) + key.slice(folder.length);
      await GStorage.localCache.changeAll([own, key], ([former, written]) => [written ?? former]);
    }
  },

  /** The number of places where the person has unsent words. */
  count(owner: string): number {
    const { localCache } = GStorage;
    return keysIn(unsentWords.folderOf(owner)).filter((key) => !isSent(localCache.get(key))).length;
  },
};
