import { files } from "./files";

/** Reads a file by the path that drafts and queues keep, such as "/temporary/cover.jpg". */
export async function readLocalFile(path: string): Promise<File | undefined> {
  const [, folder, name] = path.match(/^\/(temporary|documents)\/(.+)$/) ?? [];
  return name ? files[folder as "temporary" | "documents"].read(name) : undefined;
}
