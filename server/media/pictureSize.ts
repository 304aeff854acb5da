import { disableTypes, imageSize } from "image-size";
import type { Size } from "./svg";

/** The decoder can't open these, and a forged head of theirs takes minutes to read. */
disableTypes(["heif", "icns", "jp2", "jxl"]);

/** In a forged JPEG or GIF, `imageSize` may find another size than the decoder. */
const READERS: Readonly<Record<string, (bytes: Buffer) => Size>> = {
  jpg: jpegSize,
  gif: gifSize,
  png: imageSize,
  webp: imageSize,
  bmp: imageSize,
  svg: imageSize,
};

export function pictureSize(bytes: Uint8Array): Size {
  const { type = "" } = imageSize(bytes);
  const read = READERS[type];
  if (!read) throw new Error(`No head to rely on: ${type}`);
  return read(Buffer.from(bytes.buffer, bytes.byteOffset, bytes.byteLength));
}

/** Reads the size from the first frame header, whatever the frame's coding. */
function jpegSize(bytes: Buffer): Size {
  let at = 2;
  for (;;) {
    const marker = bytes.readUInt16BE(at);
    if (marker === 0xffff) at++;
    // Refuses markers that the decoder may read differently, as it might then find another size.
    else if (marker < 0xffc0 || (marker >= 0xffd0 && marker <= 0xffda))
      throw new Error("A JPEG without a proper head");
    else if (marker <= 0xffcf && ![0xffc4, 0xffc8, 0xffcc].includes(marker))
      return { height: bytes.readUInt16BE(at + 5), width: bytes.readUInt16BE(at + 7) };
    else at += 2 + bytes.readUInt16BE(at + 2);
  }
}

/** The decoder reserves memory for the first frame, even if that is larger than the whole picture. */
function gifSize(bytes: Buffer): Size {
  const [width, height, flags] = [
    bytes.readUInt16LE(6),
    bytes.readUInt16LE(8),
    bytes.readUInt8(10),
  ];
  let at = 13 + (flags & 0x80 ? 3 * 2 ** ((flags & 7) + 1) : 0);
  while (bytes.readUInt8(at) === 0x21) {
    at += 2;
    while (bytes.readUInt8(at) > 0) at += 1 + bytes.readUInt8(at);
    at++;
  }
  if (bytes.readUInt8(at) !== 0x2c) throw new Error("A GIF without a picture");
  return {
    width: Math.max(width, bytes.readUInt16LE(at + 1) + bytes.readUInt16LE(at + 5)),
    height: Math.max(height, bytes.readUInt16LE(at + 3) + bytes.readUInt16LE(at + 7)),
  };
}
