import { files } from "./files";

export async function readLocalFile(path: string): Promise<File | undefined> {
  const [, folder, name] = path.match(/^\/(temporary|documents)\/(.+)$/) ?? [];
  return name ? files[folder as "temporary" | "documents"].read(name) : undefined;
}
