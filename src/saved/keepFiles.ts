import { files } from "../platform/files";
import { readLocalFile } from "../platform/readLocalFile";

/**
 * Copies the app's own files that `content` names, anywhere inside, into a folder of the documents,
 * and gives the content with their new paths. What lies in `home` already stays where it is. Others go
 * sooner or later: the temporary ones at the next start, those of a draft with the draft.
 */
export async function keepFiles<T>(content: T, home: string, folder = home): Promise<T> {
  const text = JSON.stringify(content);
  const found = new Set<string>();
  JSON.parse(text, (_key, value: unknown) => {
    if (typeof value === "string" && isOutside(home, value)) found.add(value);
  });

  const kept = new Map<unknown, string>();
  try {
    for (const path of found) {
      const file = await readLocalFile(path);
      if (!file) continue;
      // Names may be the same, as they come from several folders.
      const place = `${folder}/${kept.size}/${path.split("/").at(-1)}`;
      await files.documents.write(place, file);
      kept.set(path, `/documents/${place}`);
    }
  } catch (error) {
    await files.documents.delete(folder).catch(() => {});
    throw error;
  }
  return JSON.parse(text, (_key, value: unknown) => kept.get(value) ?? value) as T;
}

const isOutside = (home: string, path: string) =>
  /^\/(temporary|documents)\//.test(path) && !path.startsWith(`/documents/${home}/`);
