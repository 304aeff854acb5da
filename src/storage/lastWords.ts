import { tabStore } from "../platform/preferenceStore";

/** A write to a `Box` that the database hadn't confirmed when the page was left, so it may be lost. */
interface LastWrite {
  /** The write's position among all writes of that page to the box. */
  readonly turn: number;
  readonly keys: readonly string[];
  readonly texts: readonly (string | undefined)[];
  readonly former: readonly (string | undefined)[];
}

/** Older writes are dropped: the person may have sent or deleted the same words in another tab since. */
const VALID_MS = 60_000;

const placeOf = (box: string) => `last words of ${box}`;

/** The phone's own time, since a page that has just opened doesn't know the server's yet. */
const time = () => performance.timeOrigin + performance.now();

function read(box: string): LastWrite[] {
  // Turns null back into undefined, which JSON doesn't have.
  const kept = JSON.parse(tabStore.getText(placeOf(box)) ?? "{}", (_, value) => value ?? undefined);
  return time() - kept.at < VALID_MS ? kept.writes : [];
}

/**
 * Passes a page's last writes on to the next page in the same tab. Browsers may drop what a page writes to
 * its databases while it is being left, but keep what it writes to the session storage.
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
