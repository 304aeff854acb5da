import type { MessageActivityEntry } from "../../../api/messages";
import { preferenceStore } from "../../../platform/preferenceStore";

const KEY = "first_activity_v1";

/** The campaign at the top of the home feed, kept where it can be read before anything else is there. */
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
