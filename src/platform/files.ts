import { now } from "../kernel/clock";
import { isOutOfSpace } from "../kernel/isOutOfSpace";
import { database } from "./database";

interface Kept {
  content: Blob | ArrayBuffer;
  type: string;
  lastModified: number;
}

const store = database("files", (created) => void created.createObjectStore("files"));

async function keep(path: string, content: Blob): Promise<void> {
  const kept: Kept = { content, type: content.type, lastModified: now() };
  try {
    await store.write(["files"], (all) => all.put(kept, keyOf(path)));
  } catch (error) {
    if (isOutOfSpace(error)) throw error;
    // Safari's private windows can't store a file, but can store its bytes.
    const bytes = { ...kept, content: await content.arrayBuffer() };
    await store.write(["files"], (all) => all.put(bytes, keyOf(path)));
  }
}

function explainBlock(error: unknown): never {
  if (isOutOfSpace(error)) throw error;
  throw new Error("浏览器不允许保存数据，请在浏览器设置中允许，或退出无痕模式", { cause: error });
}

/** The app's private files. Their paths begin with "/documents/". */
export const files = {
  async read(path: string): Promise<File | undefined> {
    const kept: Kept | undefined = await store.read("files", (all) => all.get(keyOf(path)));
    return kept && new File([kept.content], path.split("/").at(-1)!, kept);
  },

  /** If writing fails, a file that was there before stays as it was. */
  async write(path: string, content: Blob | string): Promise<void> {
    const blob = typeof content === "string" ? new Blob([content]) : content;
    await store.open().catch(explainBlock);
    await keep(path, blob);
  },

  /** Deletes a file, or a sub-folder with all it holds. */
  async delete(path: string): Promise<void> {
    await store.write(["files"], (all) =>
      Promise.all([all.delete(keyOf(path)), all.delete(inside(path))]),
    );
  },

  /** Lists the paths of all files in the folder and its sub-folders. */
  async list(folder: string): Promise<string[]> {
    const keys = await store.read("files", (all) => all.getAllKeys(inside(folder)));
    return keys.map((key) => `/${String(key)}`);
  },
};

const keyOf = (path: string) => path.slice(1);

const inside = (folder: string) =>
  IDBKeyRange.bound(`${keyOf(folder)}/`, `${keyOf(folder)}/\uffff`);
