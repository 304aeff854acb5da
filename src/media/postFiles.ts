import type { Scope } from "../kernel/Scope";
import { files } from "../platform/files";
import { GStorage } from "../storage/GStorage";
import { filesInUse } from "./filesInUse";

const HOME_KEY = "post_files";

/**
 * The pictures and videos of posts that aren't out yet. Each lies in one place from its choice on, whatever
 * becomes of the post, and stays as long as a draft or a post on its way names it.
 */
export const postFiles = {
  /** Gives the path. Cleaning spares the file while `scope` lasts, though nothing names it yet. */
  async keep(name: string, content: Blob, scope: Scope): Promise<string> {
    const place = `${await home()}/${name}`;
    const path = `/documents/${place}`;
    scope.add(filesInUse.hold(path));
    await files.documents.write(place, content);
    return path;
  },

  async deleteUnused(): Promise<void> {
    const places = await files.documents.list(await home());
    // Asked after the folder was listed: each file is registered before it is written, so none of those
    // listed is missed.
    const held = await filesInUse.list();
    const isUsed = (path: string) => held.includes(path) || GStorage.localCache.mentions(path);
    const unused = places.filter((place) => !isUsed(`/documents/${place}`));
    await Promise.allSettled(unused.map((place) => files.documents.delete(place)));
  },
};

/** A folder that belongs to the box: should another one take its place for once, no file seems unused. */
async function home(): Promise<string> {
  const { localCache } = GStorage;
  if (!localCache.get(HOME_KEY))
    await localCache.change<string>(HOME_KEY, (name = `drafts/${crypto.randomUUID()}`) => name);
  return localCache.get(HOME_KEY)!;
}
