/** A piece of a file that other bytes take the place of. */
export interface Patch {
  readonly at: number;
  readonly bytes: Uint8Array<ArrayBuffer>;
}

/** The file with all else in its place, to the byte. */
export function withPatches(file: File, patches: readonly Patch[]): File {
  if (patches.length === 0) return file;
  const parts: BlobPart[] = [];
  let done = 0;
  for (const { at, bytes } of patches.toSorted((one, other) => one.at - other.at)) {
    // A broken file may name a place twice, or one that it doesn't have.
    const end = Math.min(at + bytes.length, file.size);
    if (at < done || end <= at) continue;
    parts.push(file.slice(done, at), bytes.subarray(0, end - at));
    done = end;
  }
  const { name, type, lastModified } = file;
  return new File([...parts, file.slice(done)], name, { type, lastModified });
}
