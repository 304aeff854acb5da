export interface Patch {
  readonly at: number;
  readonly bytes: Uint8Array<ArrayBuffer>;
}

export function withPatches(file: File, patches: readonly Patch[]): File {
  if (patches.length === 0) return file;
  const parts: BlobPart[] = [];
  let done = 0;
  for (const { at, bytes } of patches.toSorted((one, other) => one.at - other.at)) {
    // A broken file may lead to patches that overlap an earlier one, or lie behind the file's end: those are
    // skipped.
    const end = Math.min(at + bytes.length, file.size);
    if (at < done || end <= at) continue;
    parts.push(file.slice(done, at), bytes.subarray(0, end - at));
    done = end;
  }
  const { name, type, lastModified } = file;
  return new File([...parts, file.slice(done)], name, { type, lastModified });
}
