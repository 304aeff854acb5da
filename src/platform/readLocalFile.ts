import { files } from "./files";

/** Reads one of the app's own files, by a path such as "/temporary/cover.jpg". */
export async function readLocalFile(path: string): Promise<File | undefined> {
  const [, folder, name] = path.match(/^\/(temporary|documents)\/(.+)$/) ?? [];
  return name ? files[folder as "temporary" | "documents"].read(name) : undefined;
}
