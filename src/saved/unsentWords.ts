import { isRecord } from "../kernel/RecordReader";
import { GStorage } from "../storage/GStorage";
import { ownedKey } from "../storage/owned";

/** Whether a run of the AI has it, and it is only kept in case that fails. */
export const isSent = (content: unknown): boolean => isRecord(content) && "run" in content;

const keysIn = (folder: string) =>
  GStorage.localCache.keys().filter((key) => key.startsWith(folder));

/** All that somebody has begun to write, as `Unsent` keeps it. */
export const unsentWords = {
  /** Where it lies; a guest's without an owner. */
  folderOf: (owner: string | undefined) => `${ownedKey("unsent", owner)}/`,

  /** For whoever logs in: what they wrote before is theirs. */
  async adopt(owner: string): Promise<void> {
    const folder = unsentWords.folderOf(undefined);
    for (const key of keysIn(folder)) {
      const own = unsentWords.folderOf(owner) + key.slice(folder.length);
      await GStorage.localCache.changeAll([own, key], ([former, written]) => [written ?? former]);
    }
  },

  /** At how many places. */
  count(owner: string): number {
    const { localCache } = GStorage;
    return keysIn(unsentWords.folderOf(owner)).filter((key) => !isSent(localCache.get(key))).length;
  },
};
