/*
 * Reads only paths that begin with `/documents/`, and gives undefined for others.
 */
import { files } from "./files";

export async function readLocalFile(path: string): Promise<File | undefined> {
  return path.startsWith("/documents/") ? files.read(path) : undefined;
}
