/*
 * Cuts tags off both ends of a sound file, reading only the first 10 and the last 128 bytes in
 * each round. It repeats this until neither end has a tag, since one tag may hide another.
 */
import { textOf } from "./textOf";

const OLD_TAG_BYTES = 128;
const APE_FOOTER_BYTES = 32;

export async function withoutSoundTags(file: File): Promise<File> {
  let sound: Blob = file;
  for (;;) {
    const before = lengthBefore(new Uint8Array(await sound.slice(0, 10).arrayBuffer()));
    const behind = lengthBehind(await sound.slice(-OLD_TAG_BYTES).arrayBuffer());
    const tags = before + behind;
    // A damaged tag may claim more bytes than there are. Stopping here keeps the rest from
    // becoming empty.
    if (tags === 0 || tags >= sound.size) break;
    sound = sound.slice(before, sound.size - behind);
  }
  const { name, type, lastModified } = file;
  return sound === file ? file : new File([sound], name, { type, lastModified });
}

function lengthBefore(head: Uint8Array<ArrayBuffer>): number {
  if (textOf(head.subarray(0, 3)) !== "ID3") return 0;
  const hasFooter = head[5]! & 0x10;
  // Each byte of the size holds seven bits.
  const size = head.subarray(6).reduce((sum, byte) => sum * 128 + byte, 0);
  // The stored size counts neither the header nor the footer, which are 10 bytes each.
  return head.length + size + (hasFooter ? head.length : 0);
}

function lengthBehind(end: ArrayBuffer): number {
  const text = textOf(end);
  if (text.startsWith("TAG")) return OLD_TAG_BYTES;
  if (!text.slice(-APE_FOOTER_BYTES).startsWith("APETAGEX")) return 0;
  const footer = new DataView(end, end.byteLength - APE_FOOTER_BYTES);
  const hasHeader = footer.getUint8(23) & 0x80;
  // The stored size includes the footer, but not the header.
  return footer.getUint32(12, true) + (hasHeader ? APE_FOOTER_BYTES : 0);
}
