import { preferenceStore } from "../platform/preferenceStore";

/** A write to a box whose page was left before it was certain to be stored. */
interface LastWrite {
  /** Its place among the writes of that page. */
  readonly turn: number;
  readonly keys: readonly string[];
  readonly texts: readonly (string | undefined)[];
  /** What they took the place of. */
  readonly former: readonly (string | undefined)[];
}

const placeOf = (box: string) => `last words of ${box}`;

/** JSON has null for what is undefined. */
const read = (box: string): LastWrite[] =>
  JSON.parse(preferenceStore.getText(placeOf(box)) ?? "[]", (_, value) => value ?? undefined);

/**
 * Carries over to the next start what pages wrote while they were being left. Safari forgets what such a page
 * asks of its databases, but has stored this before it goes on.
 */
export const lastWords = {
  add(box: string, write: LastWrite): void {
    preferenceStore.set(placeOf(box), JSON.stringify([...read(box), write]));
  },

  take(box: string): LastWrite[] {
    const writes = read(box);
    preferenceStore.remove(placeOf(box));
    return writes.toSorted((one, other) => one.turn - other.turn);
  },
};
