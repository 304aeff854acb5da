import { session } from "../api/Session";
import { bestEffort } from "../kernel/bestEffort";
import { files } from "../platform/files";
import { FOLDER } from "./clearOwnCopies";
import { endingOf } from "./fileTypes";

/** More than anybody returns to; a picture takes about a megabyte. */
const MOST = 60;

/**
 * The phone's copies of the pictures and voices that AI runs work with. The storage deletes its own as
 * soon as their run has ended, and whoever wants the same again still has these. Pictures that a form has
 * yet to send wait here too.
 */
export const ownCopies = {
  /** Gives the path. */
  async keep(file: File, name = `${crypto.randomUUID()}.${endingOf(file.name)}`): Promise<string> {
    await files.documents.write(`${FOLDER}/${name}`, file);
    bestEffort(deleteOldest());
    return `/documents/${FOLDER}/${name}`;
  },

  /** Keeps what now lies at this address, too. */
  keepUploaded: (file: File, url: string): Promise<string> => ownCopies.keep(file, nameIn(url)),

  delete: (path: string): Promise<void> => files.documents.delete(path.slice("/documents/".length)),

  /** Where the copy of an upload of the person's lies, or lay. Other addresses have none. */
  pathOf(url: string): string | undefined {
    const isUpload = url.includes(`/uploads/${session.currentUser?.id}/`);
    return isUpload ? `/documents/${FOLDER}/${nameIn(url)}` : undefined;
  },

  /** Remembers what went into a work whose run took the pictures without an upload. */
  noteFor: (workUrl: string, paths: readonly string[]): Promise<void> =>
    files.documents.write(noteOn(workUrl), JSON.stringify(paths)),

  async usedFor(workUrl: string): Promise<readonly string[]> {
    const note = await files.documents.read(noteOn(workUrl));
    return note ? (JSON.parse(await note.text()) as string[]) : [];
  },

  /** The paths of all that are there. */
  list: async (): Promise<readonly string[]> =>
    (await files.documents.list(FOLDER)).map((path) => `/documents/${path}`),
};

const noteOn = (workUrl: string) => `${FOLDER}/${nameIn(workUrl)}.json`;
const nameIn = (url: string) => url.split("/").at(-1)!;

async function deleteOldest(): Promise<void> {
  const paths = await files.documents.list(FOLDER);
  if (paths.length <= MOST) return;
  const copies = await Promise.all(
    paths.map(async (path) => ({
      path,
      at: (await files.documents.read(path))?.lastModified ?? 0,
    })),
  );
  const oldest = copies.toSorted((one, other) => one.at - other.at).slice(0, -MOST);
  await Promise.all(oldest.map(({ path }) => files.documents.delete(path)));
}
