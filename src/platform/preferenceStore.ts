class TextStore {
  /** Changes that the browser refused to store. null marks a removed entry. */
  readonly #unsaved = new Map<string, string | null>();
  /** A function, since a browser that forbids storage throws as soon as `localStorage` is named. */
  readonly #place: () => Storage;

  constructor(place: () => Storage) {
    this.#place = place;
  }

  getText(key: string): string | undefined {
    const kept = this.#unsaved.get(key);
    if (kept !== undefined) return kept ?? undefined;
    try {
      return this.#place().getItem(key) ?? undefined;
    } catch {
      return undefined;
    }
  }

  set(key: string, value: string | number): void {
    this.#write(key, String(value));
  }

  remove(key: string): void {
    this.#write(key, null);
  }

  #write(key: string, text: string | null): void {
    try {
      if (text === null) this.#place().removeItem(key);
      else this.#place().setItem(key, text);
      this.#unsaved.delete(key);
    } catch {
      this.#unsaved.set(key, text);
    }
  }
}

export const preferenceStore = new TextStore(() => localStorage);

/** Belongs to this tab, and survives a reload. A duplicated tab begins with a copy. */
export const tabStore = new TextStore(() => sessionStorage);
