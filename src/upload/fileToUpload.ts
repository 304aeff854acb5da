import { readLocalFile } from "../platform/readLocalFile";

/**
 * Reads one of the app's own files for `uploadFile`. Without its date, an interrupted upload continues even
 * if the file was written again meanwhile, as when it moves into a draft.
 */
export async function fileToUpload(path: string): Promise<File | undefined> {
  const file = await readLocalFile(path);
  return file && new File([file], file.name, { type: file.type, lastModified: 0 });
}
