/** What the browser refused to store, null for a removed entry: it holds until the page closes. */
const unsaved = new Map<string, string | null>();

function read(key: string): string | null {
  const kept = unsaved.get(key);
  if (kept !== undefined) return kept;
  try {
    return localStorage.getItem(key);
  } catch {
    return null;
  }
}

function write(key: string, text: string | null): void {
  try {
    if (text === null) localStorage.removeItem(key);
    else localStorage.setItem(key, text);
    unsaved.delete(key);
  } catch {
    unsaved.set(key, text);
  }
}

/** Small texts, read and written at once. */
export const preferenceStore = {
  getText(key: string): string | undefined {
    return read(key) ?? undefined;
  },

  set(key: string, value: string | number): void {
    write(key, String(value));
  },

  remove(key: string): void {
    write(key, null);
  },
};
