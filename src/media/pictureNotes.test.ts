import { expect, it } from "vitest";
import { carriesNotes } from "./pictureNotes";

const bytesOf = (text: string) => [...new TextEncoder().encode(text)];

const part = (marker: number, text: string) => [0xff, marker, 0, text.length + 2, ...bytesOf(text)];
const jpeg = (...parts: number[][]) => [0xff, 0xd8, ...parts.flat(), ...part(0xda, "the picture")];

const chunk = (name: string, text: string) =>
  bytesOf(`\0\0\0${String.fromCharCode(text.length)}${name}${text}\0\0\0\0`);
const png = (...chunks: number[][]) => [0x89, ...bytesOf("PNG\r\n\x1a\n"), ...chunks.flat()];

const webp = (name: string) => bytesOf(`RIFF....WEBPVP8 \x03\0\0\0abc\0${name}\x04\0\0\0note`);

const JFIF = part(0xe0, "JFIF");

it.each([
  ["a plain JPEG", jpeg(JFIF, part(0xe2, "ICC_PROFILE"), part(0xc0, "frame")), false],
  ["a photo with its place", jpeg(JFIF, part(0xe1, "Exif with a place")), true],
  ["a photo with a film behind it", jpeg(part(0xe2, "MPF and more")), true],
  ["a plain PNG", png(chunk("IHDR", "size"), chunk("IDAT", "picture")), false],
  ["a PNG with notes at its end", png(chunk("IDAT", "picture"), chunk("eXIf", "place")), true],
  ["a plain WebP", webp("ALPH"), false],
  ["a WebP with notes", webp("EXIF"), true],
  ["a GIF", bytesOf("GIF89a and so on"), false],
  ["what nobody knows", bytesOf("another kind of file"), true],
])("tells of %s whether it carries notes", (_, bytes, expected) => {
  expect(carriesNotes(new Uint8Array(bytes))).toBe(expected);
});
