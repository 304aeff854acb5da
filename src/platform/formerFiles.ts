/** Files that versions before this one kept in the browser's private folders, by their paths. */
export async function* formerFiles(folder: string): AsyncGenerator<[path: string, file: File]> {
  const root = await privateFolders();
  const found = await root?.getDirectoryHandle(folder).catch(() => undefined);
  if (found) yield* filesIn(found, folder);
}

export async function deleteFormerFiles(folder: string): Promise<void> {
  const root = await privateFolders();
  await root?.removeEntry(folder, { recursive: true }).catch(() => {});
}

/** Some browsers have none, others none in private windows. */
async function privateFolders(): Promise<FileSystemDirectoryHandle | undefined> {
  return globalThis.navigator?.storage?.getDirectory?.().catch(() => undefined);
}

async function* filesIn(
  folder: FileSystemDirectoryHandle,
  path: string,
): AsyncGenerator<[path: string, file: File]> {
  for await (const [name, entry] of folder) {
    const place = `${path}/${name}`;
    if (entry.kind === "directory") yield* filesIn(entry, place);
    else yield [place, await entry.getFile()];
  }
}
