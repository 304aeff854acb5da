/*
 * Checks that content alone decides whether a file counts as a video, on tiny files made of
 * markers and filler.
 */
import { expect, it } from "vitest";
import { localFileLooksLikeVideoContainer } from "./videoContainer";

/**
 * Makes one byte of each letter, where `TextEncoder` would make two of "\xff".
 */
const bytes = (text: string) => Uint8Array.from(text, (letter) => letter.charCodeAt(0));

// The shortest MP4 has 12 bytes, the least that is accepted. Exif data rules out a video only if
// the file doesn't begin like one.
it.each([
  ["the shortest MP4", "\0\0\0\x18ftypisom", true],
  ["an MP4 that is cut short", "\0\0\0\x18ftypiso", false],
  ["an MP4 with Exif data", "\0\0\0\x18ftypisom....Exif", true],
  ["an MP4 behind another box", `\0\0\0\x08free${" ".repeat(9000)}ftypisom`, true],
  ["Matroska", "\x1a\x45\xdf\xa3 and more", true],
  ["AVI", "RIFF\n\x80\r\xffAVI LIST", true],
  ["a WAV sound", "RIFF....WAVEfmt ", false],
  ["a JPEG that mentions ftyp", "\xff\xd8\xff\xe0........ftyp", false],
  ["a JPEG without its first bytes", "....JFIF............ftyp", false],
  ["a HEIC photo", "\0\0\0\x18ftypheic....", false],
  ["text", "Once upon a time", false],
])("%s: %s", async (_, content, expected) => {
  expect(await localFileLooksLikeVideoContainer(new Blob([bytes(content)]))).toBe(expected);
});
