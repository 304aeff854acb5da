type Content = Blob | BufferSource | string;

/** Splits "a/b/c.txt" into its names. Only plain paths below the folder get through. */
function namesOf(path: string): string[] {
  const names = path.split("/");
  if (names.some((name) => name === "" || name === "." || name === ".."))
    throw new TypeError(`Not a path inside the folder: "${path}"`);
  return names;
}

async function ifFound<T>(search: Promise<T>): Promise<T | undefined> {
  try {
    return await search;
  } catch (error) {
    if (error instanceof DOMException && error.name === "NotFoundError") return undefined;
    throw error;
  }
}

/** Writes `content` from `position` on. The file changes once all of it has arrived. */
async function pour(file: FileSystemFileHandle, content: Content, position = 0): Promise<void> {
  const writable = await file.createWritable({ keepExistingData: position > 0 });
  if (position > 0) await writable.seek(position);
  await writable.write(content);
  await writable.close();
}

/** One of the app's private folders. Paths are relative; sub-folders are made on demand. */
class Folder {
  readonly #name: string;

  constructor(name: string) {
    this.#name = name;
  }

  read(path: string): Promise<File | undefined> {
    return ifFound(this.#file(path).then((file) => file.getFile()));
  }

  async exists(path: string): Promise<boolean> {
    return (await this.read(path)) !== undefined;
  }

  /** A write that fails leaves the file as it was, or none. */
  write(path: string, content: Content): Promise<void> {
    return this.#alone(path, async () => {
      const present = await this.exists(path);
      try {
        await pour(await this.#file(path, true), content);
      } catch (error) {
        if (!present) await this.#remove(path);
        const isFull = error instanceof DOMException && error.name === "QuotaExceededError";
        throw isFull ? new Error("手机存储空间不足，请清理后重试") : error;
      }
    });
  }

  append(path: string, text: string): Promise<void> {
    return this.#alone(path, async () => {
      const file = await this.#file(path, true);
      await pour(file, text, (await file.getFile()).size);
    });
  }

  /** Deletes a file, or a sub-folder with all it holds. */
  delete(path: string): Promise<void> {
    return this.#alone(path, () => this.#remove(path));
  }

  /** The paths of all files below `path`, those in sub-folders included. */
  async list(path?: string): Promise<string[]> {
    const names = path === undefined ? [] : namesOf(path);
    const folder = await ifFound(this.#folder(names));
    if (!folder) return [];

    const paths: string[] = [];
    for await (const [name, entry] of folder) {
      const inside = [...names, name].join("/");
      if (entry.kind === "file") paths.push(inside);
      else paths.push(...(await this.list(inside)));
    }
    return paths;
  }

  /** Empties the folder. An entry that is in use stays, and holds up no other. */
  async clear(): Promise<void> {
    const folder = await this.#folder([]);
    const names: string[] = [];
    for await (const name of folder.keys()) names.push(name);
    await Promise.allSettled(names.map((name) => folder.removeEntry(name, { recursive: true })));
  }

  async #remove(path: string): Promise<void> {
    const names = namesOf(path);
    const name = names.pop()!;
    const parent = await ifFound(this.#folder(names));
    if (parent) await ifFound(parent.removeEntry(name, { recursive: true }));
  }

  async #folder(names: string[], create = false): Promise<FileSystemDirectoryHandle> {
    let folder = await navigator.storage.getDirectory();
    folder = await folder.getDirectoryHandle(this.#name, { create: true });
    for (const name of names) folder = await folder.getDirectoryHandle(name, { create });
    return folder;
  }

  async #file(path: string, create = false): Promise<FileSystemFileHandle> {
    const names = namesOf(path);
    const name = names.pop()!;
    return (await this.#folder(names, create)).getFileHandle(name, { create });
  }

  /** Changes to one file wait for each other, also across tabs. */
  async #alone(path: string, change: () => Promise<void>): Promise<void> {
    await navigator.locks.request(`file:${this.#name}/${path}`, change);
  }
}

export const files = {
  documents: new Folder("documents"),
  temporary: new Folder("temporary"),
};
