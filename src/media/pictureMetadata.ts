import { withoutGifMetadata } from "./gifMetadata";
import { textOf } from "./textOf";

type Bytes = Uint8Array<ArrayBuffer>;

export interface PictureFacts {
  /** True for any GIF, and for an animated PNG or WebP. Drawing those again would leave only one frame. */
  readonly isMoving?: boolean;
  /** The file in pieces, without its metadata. Undefined if the metadata can't simply be cut out. */
  readonly plain?: Bytes[];
}

/** Markers of a JPEG. */
const [START, SCAN, END] = [0xffd8, 0xffda, 0xffd9];
/** Parts of a JPEG that are kept, besides its frames and its colour profile. */
const JPEG_PARTS = [0xffe0, 0xffee, 0xffdb, 0xffc4, 0xffcc, 0xffdd, SCAN];
const isFrame = (marker: number) => marker >= 0xffc0 && marker <= 0xffcf;

const EXIF = ["Exif", "eXIf", "EXIF"];
/** Marks a JPEG behind which further pictures follow. */
const MORE_PICTURES = "MPF\0";
const METADATA = [...EXIF, "note", "tEXt", "zTXt", "iTXt", "tIME", "XMP "];
/** Parts that only animated PNG and WebP files have. */
const MOTION = ["acTL", "ANIM"];

/** The offset of a WebP's flag byte, and the bits in it that announce metadata. */
const [WEBP_FLAGS, METADATA_FLAGS] = [20, 0b1100];

const ORIENTATION = 0x112;

/** May change the given bytes. */
export function factsOf(bytes: Bytes): PictureFacts {
  try {
    return read(bytes);
  } catch {
    // Browsers may still be able to show the file.
    return {};
  }
}

function read(bytes: Bytes): PictureFacts {
  const view = new DataView(bytes.buffer);
  const textAt = (at: number) => textOf(bytes.subarray(at, at + 4));
  if (textAt(0) === "GIF8") return { isMoving: true, plain: withoutGifMetadata(bytes) };
  if (view.getUint16(0) === START) {
    if (view.getUint16(bytes.length - 2) !== END) return {};
    return factsOfParts(2, bytes.length, jpegPartAt);
  }
  if (textAt(1).startsWith("PNG"))
    return factsOfParts(8, bytes.length, (at) => [textAt(at + 4), 12 + view.getUint32(at)]);
  if (textAt(8) !== "WEBP") return {};

  const facts = factsOfParts(12, 8 + view.getUint32(4, true), (at) => {
    const length = view.getUint32(at + 4, true);
    return [textAt(at), 8 + length + (length % 2)];
  });
  const size = facts.plain?.reduce((sum, piece) => sum + piece.length, 0);
  if (size) view.setUint32(4, size - 8, true);
  if (textAt(12) === "VP8X") bytes[WEBP_FLAGS]! &= ~METADATA_FLAGS;
  return facts;

  function jpegPartAt(at: number): [name: string, length: number] {
    const marker = view.getUint16(at);
    if (marker < 0xffc0 || marker === 0xffff) throw new RangeError("No part begins here");
    // Keeps everything from the first scan on.
    const length = marker === SCAN ? bytes.length - at : 2 + view.getUint16(at + 2);
    const name = textAt(at + 4);
    const isNeeded = isFrame(marker) || JPEG_PARTS.includes(marker) || name === "ICC_";
    if (isNeeded) return ["", length];
    return [name === MORE_PICTURES || EXIF.includes(name) ? name : "note", length];
  }

  function factsOfParts(
    from: number,
    end: number,
    partAt: (at: number) => [name: string, length: number],
  ): PictureFacts {
    const plain = [bytes.subarray(0, from)];
    const names: string[] = [];
    let isUpright = true;
    for (let at = from; at + 8 <= Math.min(end, bytes.length) && names.at(-1) !== "IEND";) {
      const [name, length] = partAt(at);
      if (!METADATA.includes(name)) plain.push(bytes.subarray(at, at + length));
      if (EXIF.includes(name)) isUpright &&= orientationIn(bytes.slice(at, at + length)) === 1;
      names.push(name);
      at += length;
    }
    const isMoving = names.some((name) => MOTION.includes(name));
    const isWhole = isUpright && !names.includes(MORE_PICTURES);
    return isMoving || isWhole ? { isMoving, plain } : {};
  }
}

/** How the picture is turned, by its Exif data. 1 is upright, 2 to 8 are turned or mirrored. */
function orientationIn(exif: Bytes): number {
  const text = textOf(exif);
  const start = text.search(/II\*\0|MM\0\*/);
  const isLittle = text[start] === "I";
  const view = new DataView(exif.buffer, start);
  const list = view.getUint32(4, isLittle);
  for (let index = 0; index < view.getUint16(list, isLittle); index++) {
    const entry = list + 2 + 12 * index;
    if (view.getUint16(entry, isLittle) === ORIENTATION) return view.getUint16(entry + 8, isLittle);
  }
  return 1;
}
