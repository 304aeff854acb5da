import { LocalFileError } from "../../media/uploadErrors";
import { readLocalFile } from "../../platform/readLocalFile";

/**
 * Reads a file of the app's own for `uploadFile`. Its name alone tells it apart, not the time at which it
 * was written: so an upload goes on where another broke off, also after the file moved into a draft.
 */
export async function fileToUpload(path: string): Promise<File> {
  const file = await readLocalFile(path);
  if (!file) throw new LocalFileError("找不到可上传的本地文件");
  return new File([file], file.name, { type: file.type, lastModified: 0 });
}
