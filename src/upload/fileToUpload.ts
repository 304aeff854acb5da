import { readLocalFile } from "../platform/readLocalFile";

/** Leaves out the file's date, so that an interrupted upload continues even if the file was written again. */
export async function fileToUpload(path: string): Promise<File | undefined> {
  const file = await readLocalFile(path);
  return file && new File([file], file.name, { type: file.type, lastModified: 0 });
}
