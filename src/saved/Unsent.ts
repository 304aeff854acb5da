import { observable, reaction } from "mobx";
import { session } from "../api/Session";
import { bestEffort } from "../kernel/bestEffort";
import { GStorage } from "../storage/GStorage";
import { unsentWords } from "./unsentWords";

/** What somebody is writing, as the controller of their page has it. */
export interface Writing {
  /** Plain data; none while nothing could be lost. */
  readonly unsent: unknown;
  /**
   * While the text is being sent, other pages begin without it. If that fails, or the app ends, it is there
   * again.
   */
  readonly isSending?: boolean;
  /** Takes up what was written before or in another tab; none once it was sent there. */
  resume(content: unknown): void;
}

interface Seen {
  readonly key: string;
  readonly written: string | undefined;
  readonly kept: string | undefined;
}

const { folderOf } = unsentWords;

/** The keys of what is on its way. */
const leaving = observable.set<string>();

/**
 * What somebody has begun to write at a place, until it is sent or emptied, or they sign out. All that are
 * open there show the same, also in other tabs.
 *
 *     this.#unsent = new Unsent(() => `chat/${peerId}`, this); // last in the constructor
 *     this.scope.add(this.#unsent.keep()); // when the page opens
 */
export class Unsent {
  readonly #place: () => string;
  readonly #writing: Writing;
  #key: string;
  /** The text when page and phone last agreed. Whichever of them differs from it has changed since. */
  #known: string | undefined;

  /** Resumes at once: whoever types before would write over what is kept. */
  constructor(place: () => string, writing: Writing) {
    this.#place = place;
    this.#writing = writing;
    this.#key = this.#keyNow;
    this.#follow(this.#look());
  }

  /** Keeps every stroke, until the returned function is called. */
  keep(): () => void {
    const writing = this.#writing;
    let sentFrom = this.#key;
    let isClosed = false;

    const followSending = (isSending = false) => {
      if (isSending) leaving.add((sentFrom = this.#key));
      else leaving.delete(sentFrom);
      if (isClosed) end();
    };

    const stops = [
      reaction(
        () => this.#look(),
        (seen) => this.#follow(seen),
        { fireImmediately: true },
      ),
      reaction(() => writing.isSending, followSending),
      // Signing out in another tab has deleted what is still on this page.
      reaction(
        () => session.isAuthenticated,
        (isBack) => isBack && this.#key === this.#keyNow && this.#known && this.#write(),
      ),
    ];
    const end = () => stops.forEach((stop) => stop());

    return () => {
      isClosed = true;
      // A closed page goes on until its text is sent: only then may the phone forget it.
      if (!writing.isSending) end();
    };
  }

  get #keyNow(): string {
    return folderOf(session.ownerId) + this.#place();
  }

  get #isElsewhere(): boolean {
    return leaving.has(this.#keyNow) && !this.#writing.isSending;
  }

  #look(): Seen {
    return {
      key: this.#keyNow,
      written: JSON.stringify(this.#writing.unsent),
      kept: this.#isElsewhere ? undefined : textAt(this.#place()),
    };
  }

  #write(): void {
    bestEffort(GStorage.localCache.put(this.#key, this.#writing.unsent));
  }

  #follow({ key, written, kept }: Seen): void {
    if (written !== this.#known) {
      this.#known = written;
      if (this.#isElsewhere) leaving.delete(key);
      // Where it was written: sending the first words may have given the page another place.
      this.#write();
      if (key === this.#key) return;
    }
    this.#key = key;
    if (kept === this.#known) return;
    this.#known = kept;
    this.#writing.resume(kept === undefined ? undefined : JSON.parse(kept));
  }
}

/** Until an account takes a guest's words over, they go before its own: they are newer. */
export function textAt(place: string): string | undefined {
  const { localCache } = GStorage;
  const byGuest = localCache.get(folderOf(undefined) + place);
  return JSON.stringify(byGuest ?? localCache.get(folderOf(session.ownerId) + place));
}
