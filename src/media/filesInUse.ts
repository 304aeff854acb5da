const PREFIX = "in-use:";

/** Files that no tab may delete with the cache. Closing a tab releases its files. */
export const filesInUse = {
  /**
   * Registers a file, such as "/documents/drafts/1/cover.jpg", until the returned function is called. For a
   * new file, call this before writing it.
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
