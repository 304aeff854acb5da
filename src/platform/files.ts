import { now } from "../kernel/clock";
import { database } from "./database";

interface Kept {
  content: Blob | ArrayBuffer;
  type: string;
  lastModified: number;
}

const store = database("files", (created) => void created.createObjectStore("files"));

async function keep(place: string, content: Blob): Promise<void> {
  const kept: Kept = { content, type: content.type, lastModified: now() };
  try {
    await store.write(["files"], (all) => all.put(kept, place));
  } catch (error) {
    if (isFull(error)) throw error;
    // Safari's private windows can't store a file, but can store its bytes.
    const bytes = { ...kept, content: await content.arrayBuffer() };
    await store.write(["files"], (all) => all.put(bytes, place));
  }
}

const isFull = (error: unknown) =>
  error instanceof DOMException && error.name === "QuotaExceededError";

function explainBlock(error: unknown): never {
  if (isFull(error)) throw error;
  throw new Error("浏览器不允许保存数据，请在浏览器设置中允许，或退出无痕模式", { cause: error });
}

/** One of the app's private folders. Paths are relative to it. */
class Folder {
  readonly #name: string;

  constructor(name: string) {
    this.#name = name;
  }

  async read(path: string): Promise<File | undefined> {
    const place = `${this.#name}/${path}`;
    const kept: Kept | undefined = await store.read("files", (all) => all.get(place));
    return kept && new File([kept.content], path.split("/").at(-1)!, kept);
  }

  /** If writing fails, a file that was there before stays as it was. */
  async write(path: string, content: Blob | string): Promise<void> {
    const blob = typeof content === "string" ? new Blob([content]) : content;
    try {
      await store.open().catch(explainBlock);
      await keep(`${this.#name}/${path}`, blob);
    } catch (error) {
      throw isFull(error) ? new Error("手机存储空间不足，请清理后重试") : error;
    }
  }

  /** Deletes a file, or a sub-folder with all it holds. */
  async delete(path: string): Promise<void> {
    const place = `${this.#name}/${path}`;
    await store.write(["files"], (all) =>
      Promise.all([all.delete(place), all.delete(inside(place))]),
    );
  }

  /** Lists the paths of all files, or of those below `path`, including those in sub-folders. */
  async list(path?: string): Promise<string[]> {
    const place = path === undefined ? this.#name : `${this.#name}/${path}`;
    const places = await store.read("files", (all) => all.getAllKeys(inside(place)));
    return places.map((found) => String(found).slice(this.#name.length + 1));
  }
}

const inside = (place: string) => IDBKeyRange.bound(`${place}/`, `${place}/\uffff`);

export const files = { documents: new Folder("documents") };
