import { isMe } from "../api/isMe";
import { bestEffort } from "../kernel/bestEffort";
import { files } from "../platform/files";
import { FOLDER } from "./clearOwnCopies";
import { endingOf } from "./fileTypes";

const MOST = 60;

/** Keeps picked files on the phone. The storage deletes what was uploaded for an AI run. */
export const ownCopies = {
  async keep(file: File, name = `${crypto.randomUUID()}.${endingOf(file.name)}`): Promise<string> {
    const path = `${FOLDER}/${name}`;
    await files.write(path, file);
    bestEffort(deleteOldest());
    return path;
  },

  /** Stores a copy under the name in the upload's address, by which `pathOf` finds it. */
  keepUploaded: (file: File, url: string): Promise<string> => ownCopies.keep(file, nameIn(url)),

  delete: files.delete,

  /** The path of the phone's copy of an upload by this person. The copy may be missing. */
  pathOf(url: string): string | undefined {
    const uploader = /\/uploads\/([^/]+)\//.exec(url)?.[1];
    return isMe(uploader) ? `${FOLDER}/${nameIn(url)}` : undefined;
  },

  /** Notes from which copies a work was made. */
  noteFor: (workUrl: string, paths: readonly string[]): Promise<void> =>
    files.write(noteOn(workUrl), JSON.stringify(paths)),

  async usedFor(workUrl: string): Promise<readonly string[]> {
    const note = await files.read(noteOn(workUrl));
    return note ? (JSON.parse(await note.text()) as string[]) : [];
  },

  list: (): Promise<readonly string[]> => files.list(FOLDER),
};

const noteOn = (workUrl: string) => `${FOLDER}/${nameIn(workUrl)}.json`;
const nameIn = (url: string) => url.split("/").at(-1)!;

async function deleteOldest(): Promise<void> {
  const paths = await files.list(FOLDER);
  if (paths.length <= MOST) return;
  const copies = await Promise.all(
    paths.map(async (path) => ({
      path,
      at: (await files.read(path))?.lastModified ?? 0,
    })),
  );
  const oldest = copies.toSorted((one, other) => one.at - other.at).slice(0, -MOST);
  await Promise.all(oldest.map(({ path }) => files.delete(path)));
}
