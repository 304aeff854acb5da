/*
 * Remembers one invite code in the settings until it is cleared or replaced; blank counts as none.
 */
import { GStorage } from "../storage/GStorage";

const KEY = "pendingH5InviteUserCode";

export const inviteCode = {
  get pending(): string | null {
    return String(GStorage.setting.get(KEY) ?? "").trim() || null;
  },

  async keep(code: string): Promise<void> {
    const trimmed = code.trim();
    // Keeping a blank code deletes the earlier one.
    await (trimmed ? GStorage.setting.put(KEY, trimmed) : GStorage.setting.delete(KEY));
  },

  async clear(): Promise<void> {
    await GStorage.setting.delete(KEY);
  },
};
