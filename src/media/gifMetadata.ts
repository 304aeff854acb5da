import { textOf } from "./textOf";

type Bytes = Uint8Array<ArrayBuffer>;

/** The byte with which each kind of block begins. */
const [IMAGE, EXTENSION, END] = [0x2c, 0x21, 0x3b];
/** Matches the blocks that a picture needs: images, delays and repeats. All others may hold metadata. */
const NEEDED = /^(?:,|!\xf9|!\xff.(?:NETSCAPE|ANIMEXTS))/s;
const HEADER_BYTES = 13;

export function withoutGifMetadata(bytes: Bytes): Bytes[] {
  const first = HEADER_BYTES + coloursIn(bytes[10]);
  const pieces = [bytes.subarray(0, first)];
  for (let at = first, end = at; ; at = end) {
    const isImage = bytes[at] === IMAGE;
    if (!isImage && bytes[at] !== EXTENSION) break;
    end = endOfData(isImage ? at + 11 + coloursIn(bytes[at + 9]) : at + 2);
    const block = bytes.subarray(at, end);
    if (NEEDED.test(textOf(block.subarray(0, 11)))) pieces.push(block);
  }
  return [...pieces, Uint8Array.of(END)];

  /** A block's data is a row of pieces, each behind its length. */
  function endOfData(from: number): number {
    let at = from;
    while (bytes[at]) at += 1 + bytes[at]!;
    return at + 1;
  }
}

/** The length of the colour table in bytes, which `flags` tells. */
const coloursIn = (flags = 0) => (flags & 0x80 ? 3 * 2 ** ((flags & 7) + 1) : 0);
