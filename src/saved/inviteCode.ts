import { GStorage } from "../storage/GStorage";

const KEY = "pendingH5InviteUserCode";

/**
 * The code of the person who sent the invitation. It comes from the opened link, and is kept until the
 * registration.
 */
export const inviteCode = {
  get pending(): string | null {
    return String(GStorage.setting.get(KEY) ?? "").trim() || null;
  },

  /** An empty code deletes the former one. */
  async keep(code: string): Promise<void> {
    const trimmed = code.trim();
    await (trimmed ? GStorage.setting.put(KEY, trimmed) : GStorage.setting.delete(KEY));
  },

  async clear(): Promise<void> {
    await GStorage.setting.delete(KEY);
  },
};
