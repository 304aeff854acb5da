import { preferenceStore } from "../../platform/preferenceStore";
import { type CardFace, faceOf } from "./CardFace";

const KEY = "first_cards_v2";
/** More cards than the screen of a phone has room for. */
const MOST = 12;

/** The cards at the top of the home feed, stored where they can be read before the app has loaded. */
export const keptCards = {
  read(): readonly CardFace[] | undefined {
    const text = preferenceStore.getText(KEY);
    return text === undefined ? undefined : (JSON.parse(text) as CardFace[]);
  },

  clear(): void {
    preferenceStore.remove(KEY);
  },

  write(items: readonly CardFace[]): void {
    preferenceStore.set(KEY, JSON.stringify(items.slice(0, MOST).map(faceOf)));
  },
};
