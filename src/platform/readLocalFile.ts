import { files } from "./files";

export async function readLocalFile(path: string): Promise<File | undefined> {
  const [, name] = path.match(/^\/documents\/(.+)$/) ?? [];
  return name ? files.documents.read(name) : undefined;
}
