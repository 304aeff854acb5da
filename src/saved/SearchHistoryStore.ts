/*
 * Keeps recent search words, the newest first, in a list for each account and base key. Every
 * access works out the key anew, so one store follows the person who is signed in.
 */
import { session } from "../api/Session";
import type { Decision } from "../kernel/Decision";
import { GStorage } from "../storage/GStorage";
import { ownedKey } from "../storage/owned";

const MAX_KEYWORDS = 20;

/**
 * Anything but an array counts as an empty history.
 */
const keywordsIn = (stored: unknown) => (Array.isArray(stored) ? stored.map(String) : []);

export class SearchHistoryStore {
  readonly #baseKey: string;

  constructor(baseKey: string) {
    this.#baseKey = baseKey;
  }

  get keywords(): string[] {
    return keywordsIn(GStorage.historyword.get(this.#key));
  }

  async add(keyword: string): Promise<void> {
    const added = keyword.trim();
    if (!added) return;
    // Taking out the old entry first moves a repeated word to the front instead of listing it
    // twice.
    await this.#change((keywords) => [added, ...keywords.filter((other) => other !== added)]);
  }

  remove(keyword: string): Promise<void> {
    return this.#change((keywords) => keywords.filter((other) => other !== keyword));
  }

  clear(_decision: Decision): Promise<void> {
    return GStorage.historyword.delete(this.#key);
  }

  get #key(): string {
    return ownedKey(this.#baseKey, session.currentUser?.id);
  }

  #change(edit: (keywords: string[]) => string[]): Promise<void> {
    // Cutting after the edit drops the oldest words: a 21st pushes out the last.
    return GStorage.historyword.change<unknown>(this.#key, (stored) =>
      edit(keywordsIn(stored)).slice(0, MAX_KEYWORDS),
    );
  }
}
