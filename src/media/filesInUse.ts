const PREFIX = "in-use:";

/** Registers files that must not be deleted with the cache, for all tabs. Closing a tab releases its files. */
export const filesInUse = {
  /**
   * Registers a file, or a folder with all it contains, by a path such as "/temporary/crop.png". Call it
   * before writing the file, as another tab may be deleting files. Returns the function that releases it.
   */
  hold(path: string): () => void {
    let release!: () => void;
    const held = new Promise<void>((resolve) => (release = resolve));
    void navigator.locks.request(PREFIX + path, { mode: "shared" }, () => held);
    return release;
  },

  async list(): Promise<string[]> {
    const { held = [], pending = [] } = await navigator.locks.query();
    return [...held, ...pending]
      .map(({ name = "" }) => name)
      .filter((name) => name.startsWith(PREFIX))
      .map((name) => name.slice(PREFIX.length));
  },
};
