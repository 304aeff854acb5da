import type { MessageActivityEntry } from "../../../api/messages";
import { preferenceStore } from "../../../platform/preferenceStore";

const KEY = "first_activity_v1";

/** Stores the home feed's newest campaign, so that its card can be drawn before the app has started. */
export const keptActivity = {
  read(): MessageActivityEntry | undefined {
    const text = preferenceStore.getText(KEY);
    return text === undefined ? undefined : (JSON.parse(text) as MessageActivityEntry);
  },

  write(entry: MessageActivityEntry | undefined): void {
    if (entry) preferenceStore.set(KEY, JSON.stringify(entry));
    else preferenceStore.remove(KEY);
  },
};
