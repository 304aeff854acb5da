const PREFIX = "in-use:";

/** The files that cleaning spares. Known to all of the app's tabs, and forgotten with the tab that holds them. */
export const filesInUse = {
  /**
   * Keeps a file, or a folder with all it holds, by a path such as "/temporary/crop.png". To be called
   * before the file is written, as cleaning may be under way. Returns what lets go of it.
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
