import { readLocalFile } from "../platform/readLocalFile";

/**
 * Reads one of the app's own files for `uploadFile`. Its name alone tells it apart, not the time at which
 * it was written: so an upload goes on where another broke off, also after the file moved into a draft.
 */
export async function fileToUpload(path: string): Promise<File | undefined> {
  const file = await readLocalFile(path);
  return file && new File([file], file.name, { type: file.type, lastModified: 0 });
}
