import { type Patch, withPatches } from "./withPatches";

const HEADER_BYTES = 4;
/**
 * Types of blocks that playback uses: the sound's format, and the seek table. All others may hold metadata.
 */
const NEEDED = new Set([0, 3]);
const PADDING = 1;
/** Marks the last block before the sound, in the same byte as the block's type. */
const LAST = 0x80;

export async function withoutFlacMetadata(file: File): Promise<File> {
  const patches: Patch[] = [];
  for (let at = "fLaC".length, last = 0; !last && at + HEADER_BYTES <= file.size;) {
    const head = new DataView(await file.slice(at, at + HEADER_BYTES).arrayBuffer());
    const size = head.getUint32(0) & 0xffffff;
    last = head.getUint8(0) & LAST;
    if (!NEEDED.has(head.getUint8(0) & ~LAST)) {
      const blank = new Uint8Array(HEADER_BYTES + size);
      new DataView(blank.buffer).setUint32(0, ((last | PADDING) << 24) | size);
      patches.push({ at, bytes: blank });
    }
    at += HEADER_BYTES + size;
  }
  return withPatches(file, patches);
}
