import { isMe } from "../api/isMe";
import { session } from "../api/Session";
import { bestEffort } from "../kernel/bestEffort";
import { pages } from "../kernel/PageStack";
import { files } from "../platform/files";
import { GStorage } from "../storage/GStorage";
import { endingOf } from "./fileTypes";

/** Holds a folder for each account. Beside them lie the copies of guests, and all from older versions. */
const FOLDER = "/documents/references";
const MOST = 60;

/** Keeps picked files on the phone. The storage deletes what was uploaded for an AI run. */
export const ownCopies = {
  async keep(file: File, name = `${crypto.randomUUID()}.${endingOf(file.name)}`): Promise<string> {
    const folder = folderOf(session.ownerId);
    const path = `${folder}/${name}`;
    await files.write(path, file);
    bestEffort(deleteOldest(folder, MOST));
    return path;
  },

  /** Stores a copy under the name in the upload's address, by which `pathOf` finds it. */
  keepUploaded: (file: File, url: string): Promise<string> => ownCopies.keep(file, nameIn(url)),

  delete: files.delete,

  /** The path of the phone's copy of an upload by this person. The copy may be missing. */
  pathOf(url: string): string | undefined {
    const uploader = /\/uploads\/([^/]+)\//.exec(url)?.[1];
    return isMe(uploader) ? ownPathOf(url) : undefined;
  },

  /** Notes from which copies a work was made. */
  noteFor: (workUrl: string, paths: readonly string[]): Promise<void> =>
    files.write(noteOn(workUrl), JSON.stringify(paths)),

  async usedFor(workUrl: string): Promise<readonly string[]> {
    const note = ownCopies.findIn(await ownCopies.list(), noteOn(workUrl));
    return note ? readNote(note) : [];
  },

  list: (): Promise<readonly string[]> => files.list(FOLDER),

  /** Gives the path itself, or that of a copy from an older version. */
  findIn: (copies: readonly string[], path: string): string | undefined =>
    [path, `${FOLDER}/${nameIn(path)}`].find((place) => copies.includes(place)),

  /** Deletes what an account has kept. Call this when its unsent words are gone. */
  async forget(accountId: string): Promise<void> {
    await files.delete(folderOf(accountId));
    // The account may have begun as a guest.
    await deleteOldest(FOLDER, 0);
  },
};

const nameIn = (place: string) => place.split("/").at(-1)!;
const folderOf = (owner: string | undefined) => (owner ? `${FOLDER}/${owner}` : FOLDER);
const ownPathOf = (place: string) => `${folderOf(session.ownerId)}/${nameIn(place)}`;
const noteOn = (workUrl: string) => `${ownPathOf(workUrl)}.json`;
const isNote = (path: string) => path.endsWith(".json");

async function readNote(path: string): Promise<readonly string[]> {
  const note = await files.read(path);
  return note ? (JSON.parse(await note.text()) as string[]) : [];
}

/** Whether a form or draft names the copy, by its path or by the address of its upload. */
const isNamed = (copy: string) =>
  GStorage.localCache.mentions(nameIn(copy)) ||
  // Only its page keeps a form that opened with given content.
  JSON.stringify(pages.entries.map(({ kept }) => kept)).includes(nameIn(copy));

/** Deletes all but the latest copies in a folder. Those that a form names stay, and don't count. */
async function deleteOldest(folder: string, most: number): Promise<void> {
  const isUnnamed = (path: string) =>
    path === `${folder}/${nameIn(path)}` && !isNote(path) && !isNamed(path);
  const unnamed = (await ownCopies.list()).filter(isUnnamed);
  if (unnamed.length <= most) return;
  const copies = await Promise.all(
    unnamed.map(async (path) => ({ path, at: (await files.read(path))?.lastModified ?? 0 })),
  );
  const latestFirst = copies.toSorted((one, other) => other.at - one.at);
  await Promise.all(latestFirst.slice(most).map(({ path }) => files.delete(path)));
  await deleteEmptyNotes();
}

async function deleteEmptyNotes(): Promise<void> {
  const paths = await ownCopies.list();
  for (const note of paths.filter(isNote)) {
    const used = await readNote(note);
    if (!used.some((path) => paths.includes(path))) await files.delete(note);
  }
}
