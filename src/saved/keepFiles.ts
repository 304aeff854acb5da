import { files } from "../platform/files";

const TEMPORARY = "/temporary/";

/**
 * Copies the temporary files that `content` names, anywhere inside, into a folder of the documents,
 * and gives the content with their new paths. The next start deletes the temporary ones.
 */
export async function keepFiles<T>(content: T, folder: string): Promise<T> {
  const text = JSON.stringify(content);
  const found = new Set<string>();
  JSON.parse(text, (_key, value: unknown) => {
    if (typeof value === "string" && value.startsWith(TEMPORARY)) found.add(value);
  });

  const kept = new Map<unknown, string>();
  try {
    for (const path of found) {
      const name = path.slice(TEMPORARY.length);
      const file = await files.temporary.read(name);
      if (!file) continue;
      await files.documents.write(`${folder}/${name}`, file);
      kept.set(path, `/documents/${folder}/${name}`);
    }
  } catch (error) {
    await files.documents.delete(folder).catch(() => {});
    throw error;
  }
  return JSON.parse(text, (_key, value: unknown) => kept.get(value) ?? value) as T;
}
