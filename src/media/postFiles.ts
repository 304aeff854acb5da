import type { Scope } from "../kernel/Scope";
import { files } from "../platform/files";
import { GStorage } from "../storage/GStorage";
import { filesInUse } from "./filesInUse";

const HOME_KEY = "post_files";

export const postFiles = {
  /** The file isn't deleted while `scope` lasts, even if no draft names it. */
  async keep(name: string, content: Blob, scope: Scope): Promise<string> {
    const path = `${await home()}/${name}`;
    scope.add(filesInUse.hold(path));
    await files.write(path, content);
    return path;
  },

  async deleteUnused(): Promise<void> {
    const paths = await files.list(await home());
    // Must come after `paths` is read, or a file that another tab begins to use meanwhile could be deleted.
    const held = await filesInUse.list();
    const isUsed = (path: string) => held.includes(path) || GStorage.localCache.mentions(path);
    const unused = paths.filter((path) => !isUsed(path));
    await Promise.allSettled(unused.map((path) => files.delete(path)));
  },
};

async function home(): Promise<string> {
  const { localCache } = GStorage;
  if (!localCache.get(HOME_KEY))
    await localCache.change<string>(HOME_KEY, (name = `drafts/${crypto.randomUUID()}`) => name);
  return `/documents/${localCache.get(HOME_KEY)}`;
}
