import { tabStore } from "../platform/preferenceStore";

/** A write to a box whose page was left before it was certain to be stored. */
interface LastWrite {
  /** Its place among the writes of that page. */
  readonly turn: number;
  readonly keys: readonly string[];
  readonly texts: readonly (string | undefined)[];
  /** What they took the place of. */
  readonly former: readonly (string | undefined)[];
}

/** Somebody who comes back later may have sent or deleted the same words elsewhere. */
const VALID_MS = 60_000;

const placeOf = (box: string) => `last words of ${box}`;

/** By the phone's clock, as the next page has yet to hear of the server's time. */
const time = () => performance.timeOrigin + performance.now();

function read(box: string): LastWrite[] {
  // JSON has null for what is undefined.
  const kept = JSON.parse(tabStore.getText(placeOf(box)) ?? "{}", (_, value) => value ?? undefined);
  return time() - kept.at < VALID_MS ? kept.writes : [];
}

/**
 * Carries over to the tab's next page what was written while this one was being left. Safari forgets what such a
 * page asks of its databases, but has stored this before it goes on.
 */
export const lastWords = {
  add(box: string, write: LastWrite): void {
    tabStore.set(placeOf(box), JSON.stringify({ at: time(), writes: [...read(box), write] }));
  },

  take(box: string): LastWrite[] {
    const writes = read(box);
    tabStore.remove(placeOf(box));
    return writes.toSorted((one, other) => one.turn - other.turn);
  },
};
