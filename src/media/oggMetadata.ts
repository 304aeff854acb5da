import { textOf } from "./textOf";
import { type Patch, withPatches } from "./withPatches";

type Bytes = Uint8Array<ArrayBuffer>;

/** Offsets in the header of an Ogg page, and the length of the header's fixed part. */
const [FLAGS, STREAM, CHECKSUM, SEGMENTS, HEADER_BYTES] = [5, 14, 22, 26, 27];
const [GOES_ON, BEGINS] = [1, 2];
const FULL_SEGMENT = 255;
const SLICE_BYTES = 1024 ** 2;

const VORBIS_COMMENTS = "\x03vorbis";
/** Matches the beginning of metadata packets, by codec. */
const METADATA = new Map([
  ["vorbis", RegExp(`^${VORBIS_COMMENTS}`)],
  ["Opus", /^OpusTags/],
  ["theora", /^\x81theora/],
  // Packets of sound begin with 0xff. All others after the first may hold metadata.
  ["FLAC", /^[^\xff].{3}/s],
]);

interface Stream {
  readonly metadata: RegExp;
  /** Whether the previous page ended in the middle of a metadata packet. */
  isInMetadata: boolean;
}

export async function withoutOggMetadata(file: File): Promise<File> {
  const patches: Patch[] = [];
  const streams = new Map<number, Stream | undefined>();
  for await (const { at, bytes } of pagesOf(file)) {
    const view = new DataView(bytes.buffer, bytes.byteOffset);
    const number = view.getUint32(STREAM);
    if (bytes[FLAGS]! & BEGINS) {
      streams.set(number, streamFrom(bytes));
      continue;
    }
    const stream = streams.get(number);
    if (!stream || !blankMetadata(bytes, stream)) continue;
    view.setUint32(CHECKSUM, 0);
    view.setUint32(CHECKSUM, checksumOf(bytes), true);
    patches.push({ at, bytes });
  }
  return withPatches(file, patches);
}

async function* pagesOf(file: Blob): AsyncGenerator<{ at: number; bytes: Bytes }> {
  for (let from = 0; from < file.size;) {
    const slice = new Uint8Array(await file.slice(from, from + SLICE_BYTES).arrayBuffer());
    let at = 0;
    for (let length = pageLength(slice); length > 0; length = pageLength(slice.subarray(at))) {
      yield { at: from + at, bytes: slice.subarray(at, at + length) };
      at += length;
    }
    if (at === 0) return;
    from += at;
  }
}

function pageLength(bytes: Bytes): number {
  const segments = segmentsOf(bytes);
  const length = segments.reduce((sum, each) => sum + each, HEADER_BYTES + segments.length);
  const isWhole = segments.length === bytes[SEGMENTS] && length <= bytes.length;
  return textOf(bytes.subarray(0, 4)) === "OggS" && isWhole ? length : 0;
}

const segmentsOf = (page: Bytes) =>
  page.subarray(HEADER_BYTES, HEADER_BYTES + (page[SEGMENTS] ?? 0));

function streamFrom(firstPage: Bytes): Stream | undefined {
  const [first] = packetsIn(firstPage);
  const start = first ? textOf(first.bytes.subarray(0, 8)) : "";
  const [, metadata] = [...METADATA].find(([each]) => start.includes(each)) ?? [];
  return metadata && { metadata, isInMetadata: false };
}

function blankMetadata(page: Bytes, stream: Stream): boolean {
  let hasMetadata = false;
  for (const [index, { bytes, isWhole }] of packetsIn(page).entries()) {
    const goesOn = index === 0 && (page[FLAGS]! & GOES_ON) > 0;
    const start = goesOn ? "" : stream.metadata.exec(textOf(bytes.subarray(0, 8)))?.[0];
    const isMetadata = goesOn ? stream.isInMetadata : start !== undefined;
    stream.isInMetadata = isMetadata && !isWhole;
    if (!isMetadata) continue;
    hasMetadata = true;
    bytes.fill(0, start?.length);
    // Vorbis needs a set bit behind the list of comments, even if the list is empty.
    if (start === VORBIS_COMMENTS) bytes[start.length + 8] = 1;
  }
  return hasMetadata;
}

/** A packet may begin on an earlier page, or go on in the next. */
function packetsIn(page: Bytes): { bytes: Bytes; isWhole: boolean }[] {
  const segments = segmentsOf(page);
  const packets = [];
  let from = HEADER_BYTES + segments.length;
  let end = from;
  for (const [index, length] of segments.entries()) {
    end += length;
    const isWhole = length < FULL_SEGMENT;
    if (!isWhole && index < segments.length - 1) continue;
    packets.push({ bytes: page.subarray(from, end), isWhole });
    from = end;
  }
  return packets;
}

function checksumOf(page: Bytes): number {
  let sum = 0;
  for (const byte of page) {
    sum ^= byte << 24;
    for (let bit = 0; bit < 8; bit++) sum = (sum << 1) ^ (sum < 0 ? 0x04c11db7 : 0);
  }
  return sum;
}
