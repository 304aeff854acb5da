import { type Patch, withPatches } from "./withPatches";

interface Element {
  readonly id: number;
  readonly at: number;
  /** The offset of the content, behind the header. */
  readonly from: number;
  /** Undefined if the element doesn't tell its size, as in a browser's recording. */
  readonly end: number | undefined;
}

const HEADER_BYTES = 12;
const SEGMENT = 0x18538067;
const INFO = 0x1549a966;
const METADATA = new Set([
  // Tags, such as place and device, and attached files.
  0x1254c367, 0x1941a469,
  // Date, title and file name.
  0x4461, 0x7ba9, 0x7384,
]);

/** Blanks the `METADATA` of a WebM file. All other bytes keep their offset. */
export async function withoutWebmMetadata(file: File): Promise<File> {
  const patches: Patch[] = [];
  for (let at = 0; at < file.size;) {
    const element = await elementAt(file, at);
    if (!element) break;
    const { id, from, end } = element;
    if (METADATA.has(id) && end) patches.push({ at, bytes: emptyElement(end - at) });
    at = id === SEGMENT || id === INFO || end === undefined ? from : end;
  }
  return withPatches(file, patches);
}

async function elementAt(file: Blob, at: number): Promise<Element | undefined> {
  const head = new Uint8Array(await file.slice(at, at + HEADER_BYTES).arrayBuffer());
  const idBytes = lengthOf(head[0]);
  const sizeBytes = lengthOf(head[idBytes]);
  const from = idBytes + sizeBytes;
  if (idBytes === 0 || idBytes > 4 || sizeBytes === 0 || head.length < from) return undefined;
  const sizes = head.subarray(idBytes, from);
  const mask = 0xff >> sizeBytes;
  const isOpen = sizes.every((byte, index) =>
    index === 0 ? (byte & mask) === mask : byte === 255,
  );
  sizes[0]! &= mask;
  const end = isOpen ? undefined : Math.min(at + from + numberIn(sizes), file.size);
  return { id: numberIn(head.subarray(0, idBytes)), at, from: at + from, end };
}

/**
 * The length of a number in bytes. It is 1 if the first byte begins with the bit 1, 2 if with 01, and so on.
 */
const lengthOf = (first = 0) => (first === 0 ? 0 : Math.clz32(first) - 23);
const numberIn = (bytes: Uint8Array) => bytes.reduce((value, byte) => value * 256 + byte, 0);

/** Builds an empty element of this length, which players skip. */
function emptyElement(length: number): Uint8Array<ArrayBuffer> {
  const bytes = new Uint8Array(length);
  const sizeBytes = length < 10 ? 1 : 8;
  bytes[0] = 0xec;
  for (let place = sizeBytes, size = length - 1 - sizeBytes; place > 0; place--) {
    bytes[place] = size;
    size = Math.floor(size / 256);
  }
  bytes[1]! |= sizeBytes === 1 ? 0x80 : 0x01;
  return bytes;
}
