import { observable, reaction } from "mobx";
import { session } from "../api/Session";
import { bestEffort } from "../kernel/bestEffort";
import { GStorage } from "../storage/GStorage";
import { unsentWords } from "./unsentWords";

export interface Writing {
  /** What could be lost, as plain data. Undefined if there is nothing. */
  readonly unsent: unknown;
  /** While the text is being sent, other pages in this tab open without it. */
  readonly isSending?: boolean;
  /** Shows words that were written earlier or on another page. `content` is undefined if there are none. */
  resume(content: unknown): void;
}

interface Seen {
  readonly key: string;
  readonly written: string | undefined;
  readonly kept: string | undefined;
  readonly isSending: boolean;
}

const { folderOf } = unsentWords;

const keysBeingSent = observable.set<string>();

/**
 * Keeps the words that a person has begun to write at a place. Pages that are open at the same place share
 * the words, also in other tabs.
 *
 *     this.#unsent = new Unsent(() => `chat/${peerId}`, this); // last in the constructor
 *     this.scope.add(this.#unsent.keep()); // when the page opens
 */
export class Unsent {
  readonly #place: () => string;
  readonly #writing: Writing;
  #key: string;
  #known: string | undefined;
  #wasSending = false;

  /** Shows the stored words at once, since anything typed before that would replace them. */
  constructor(place: () => string, writing: Writing) {
    this.#place = place;
    this.#writing = writing;
    this.#key = this.#keyNow;
    this.#follow(this.#look());
  }

  keep(): () => void {
    const writing = this.#writing;
    let sentFrom = this.#key;
    let isClosed = false;

    const followSending = (isSending = false) => {
      if (isSending) keysBeingSent.add((sentFrom = this.#key));
      else keysBeingSent.delete(sentFrom);
      if (isClosed) end();
    };

    const stops = [
      reaction(
        () => this.#look(),
        (seen) => this.#follow(seen),
        { fireImmediately: true },
      ),
      reaction(() => writing.isSending, followSending),
      // A sign-out in another tab may have deleted the stored words.
      reaction(
        () => session.isAuthenticated,
        (isBack) => isBack && this.#key === this.#keyNow && this.#known && this.#write(),
      ),
    ];
    const end = () => stops.forEach((stop) => stop());

    return () => {
      isClosed = true;
      // While the text is being sent, the reactions go on, to delete the stored text once it has arrived.
      if (!writing.isSending) end();
    };
  }

  get #keyNow(): string {
    return folderOf(session.ownerId) + this.#place();
  }

  get #isSentElsewhere(): boolean {
    return keysBeingSent.has(this.#keyNow) && !this.#writing.isSending;
  }

  #look(): Seen {
    return {
      key: this.#keyNow,
      written: JSON.stringify(this.#writing.unsent),
      kept: this.#isSentElsewhere ? undefined : textAt(this.#place()),
      isSending: this.#writing.isSending ?? false,
    };
  }

  #write(): void {
    bestEffort(GStorage.localCache.put(this.#key, this.#writing.unsent));
  }

  #follow({ key, written, kept, isSending }: Seen): void {
    const isSent = isSending || this.#wasSending;
    this.#wasSending = isSending;
    // Another page has begun a new text here. It neither changes what is being sent nor ends with it.
    if (isSent && key === this.#key && kept !== this.#known) {
      this.#known = written;
      if (isSending || written !== undefined) return;
    }
    if (written !== this.#known) {
      this.#known = written;
      if (this.#isSentElsewhere) keysBeingSent.delete(key);
      // If the place has changed, this still writes to the former one.
      this.#write();
      if (key === this.#key) return;
    }
    this.#key = key;
    if (kept === this.#known) return;
    this.#known = kept;
    this.#writing.resume(kept === undefined ? undefined : JSON.parse(kept));
  }
}

/** The words stored at a place, as JSON. Words that a guest has written there take precedence. */
export function textAt(place: string): string | undefined {
  const { localCache } = GStorage;
  const byGuest = localCache.get(folderOf(undefined) + place);
  return JSON.stringify(byGuest ?? localCache.get(folderOf(session.ownerId) + place));
}
