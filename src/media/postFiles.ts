import type { Scope } from "../kernel/Scope";
import { files } from "../platform/files";
import { GStorage } from "../storage/GStorage";
import { filesInUse } from "./filesInUse";

const HOME_KEY = "post_files";

export const postFiles = {
  /** The file isn't deleted while `scope` lasts, even if no draft names it. */
  async keep(name: string, content: Blob, scope: Scope): Promise<string> {
    const place = `${await home()}/${name}`;
    const path = `/documents/${place}`;
    scope.add(filesInUse.hold(path));
    await files.documents.write(place, content);
    return path;
  },

  async deleteUnused(): Promise<void> {
    const places = await files.documents.list(await home());
    // Must come after `places` is read, or a file that another tab begins to use meanwhile could be deleted.
    const held = await filesInUse.list();
    const isUsed = (path: string) => held.includes(path) || GStorage.localCache.mentions(path);
    const unused = places.filter((place) => !isUsed(`/documents/${place}`));
    await Promise.allSettled(unused.map((place) => files.documents.delete(place)));
  },
};

async function home(): Promise<string> {
  const { localCache } = GStorage;
  if (!localCache.get(HOME_KEY))
    await localCache.change<string>(HOME_KEY, (name = `drafts/${crypto.randomUUID()}`) => name);
  return localCache.get(HOME_KEY)!;
}
