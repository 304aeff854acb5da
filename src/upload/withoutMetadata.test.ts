/*
 * Builds tiny recordings as texts and checks what cleaning leaves of them. Most builders take a
 * function that writes each note: one kind writes it as it is, the other writes what must replace
 * it. Since both versions share all other code, any further change to the file makes the
 * comparison fail.
 */
import { crc32 } from "node:zlib";
import { expect, it } from "vitest";
import { withoutMetadata } from "./withoutMetadata";

// In the texts below, each character stands for a byte of a file.
const PLACE = "31.2304N 121.4737E";
const zeros = (length: number) => "\0".repeat(length);
const little = (number: number) =>
  String.fromCharCode(...[0, 8, 16, 24].map((bits) => (number >>> bits) & 255));

type Part = (kind: string, content: string) => string;

/**
 * The length leaves out the zero that pads odd content: "sound" is given as 5 but takes 6 bytes.
 */
const chunk: Part = (name, content) =>
  name + little(content.length) + content + zeros(content.length % 2);
/**
 * Keeps the length, so that nothing behind it moves.
 */
const junk: Part = (_, content) => chunk("JUNK", zeros(content.length));
const holder = (kind: string, name: string, ...chunks: string[]) =>
  chunk(kind, name + chunks.join(""));

const [FORMAT, INFO] = [chunk("fmt ", "PCM"), `INFO${PLACE}`];
const wav = (note: Part) =>
  holder("RIFF", "WAVE", note("bext", PLACE), FORMAT, chunk("data", "sound"), note("LIST", INFO));
/**
 * The 32-bit lengths are all ones, and the true length of the sound stands in "ds64", such as 6
 * for "sounds".
 */
const longWav = (size: number, ...behind: string[]) =>
  `RF64${little(-1)}WAVE${chunk("ds64", zeros(8) + little(size) + zeros(12))}${FORMAT}` +
  `data${little(-1)}sounds${behind.join("")}`;
/**
 * In this and the next two files the length of the sound is 0 or all ones. "loud" is then sound
 * that merely looks like a chunk, and must stay.
 */
const STOPPED_LONG_WAV = longWav(0, chunk("loud", "sound"));
const ENDLESS_WAV = `RIFF${little(-1)}WAVE${FORMAT}data${little(-1)}${chunk("loud", "sound")}`;
const STOPPED_WAV = `RIFF${zeros(4)}WAVE${FORMAT}data${zeros(4)}${chunk("loud", "sound")}`;

function avi(note: Part): string {
  const format = [chunk("strh", "vids"), chunk("strf", "MPEG"), note("strn", PLACE)];
  const stream = holder("LIST", "strl", ...format);
  // The second stream holds texts, so its chunk "01tx" in the film is a note too.
  const texts = holder("LIST", "strl", chunk("strh", "txts"));
  const notes = note("IDIT", "THU APR 03");
  const head = holder("LIST", "hdrl", chunk("avih", "head"), stream, texts, notes);
  const film = holder("LIST", "movi", chunk("00dc", "picture"), note("01tx", PLACE));
  const more = holder("RIFF", "AVIX", film, note("LIST", INFO));
  return holder("RIFF", "AVI ", head, note("JUNK", PLACE), film) + more;
}

const block: Part = (kind, content) =>
  `${kind}\0\0${String.fromCharCode(content.length)}${content}`;
/**
 * The top bit marks the last block and must survive: "\x86" becomes "\x81", but "\x04" becomes
 * "\x01".
 */
const padding: Part = (kind, content) =>
  block(kind < "\x80" ? "\x01" : "\x81", zeros(content.length));
const flac = (note: Part) =>
  ["fLaC", block("\0", "FORMAT"), note("\x04", PLACE), block("\x03", "PLACES")].join("") +
  `${note("\x86", "a cover")}\xff\xf8sound`;

const mirrored = (number: number, bits: number) =>
  parseInt([...(number >>> 0).toString(2).padStart(bits, "0")].toReversed().join(""), 2);

/** Builds a page of an Ogg file. A last packet of 255 bytes continues on the stream's next page. */
function page(flags: string, stream: string, ...packets: string[]): string {
  const segments = packets.flatMap((packet) => packet.match(/.{1,255}/gs)!);
  const lengths = segments.map(({ length }) => length);
  const start = `OggS\0${flags}${zeros(8)}${stream}${zeros(4)}`;
  const end = String.fromCharCode(segments.length, ...lengths) + segments.join("");
  // Ogg uses zlib's polynomial with the bits in the other order, starting from 0 and without a
  // final inversion. Hence the mirroring before and after, the start value that cancels zlib's
  // first inversion, and the ~ that undoes its last.
  const bytes = Buffer.from(start + zeros(4) + end, "latin1").map((byte) => mirrored(byte, 8));
  return start + little(mirrored(~crc32(bytes, 0xffffffff), 32)) + end;
}

const noted: Part = (kind, content) => kind + content;
/**
 * A Vorbis comment needs two zero counts and then a set bit to stay readable.
 */
const emptied: Part = (kind, { length }) =>
  kind + (kind === "\x03vorbis" ? `${zeros(8)}\x01` : "").padEnd(length, "\0");

function ogg(note: Part): string {
  // 7 + 20 × 18 = 367 bytes: 255 go on one page, and 112 follow after pages of other streams.
  const long = note("\x03vorbis", PLACE.repeat(20));
  return [
    page("\x02", "ONE ", "\x01vorbis"),
    page("\x02", "TWO ", "\x7fFLAC"),
    page("\x02", "FILM", "\x80theora"),
    page("\0", "ONE ", long.slice(0, 255)),
    page("\0", "TWO ", note("\x84\0\0\x12", PLACE), "\xff".repeat(255)),
    page("\0", "FILM", note("\x81theora", PLACE), "\x82theora"),
    page("\x01", "ONE ", long.slice(255), "\x05vorbis"),
    page("\x01", "TWO ", "the rest of a sound"),
    // In an Ogg file, another stream may begin after the first ones.
    page("\x02", "NEXT", "OpusHead"),
    page("\0", "NEXT", note("OpusTags", PLACE)),
  ].join("");
}

const SOUND = "\xff\xfbsound";
const ID3 = `ID3\x03\0\0\0\0\0\x12${PLACE}`;
/**
 * The size "\x32" is 50: 18 bytes of content and 32 of the closing block, without the opening one.
 */
const ape = (flags: string) =>
  `APETAGEX${little(2000)}\x32\0\0\0${little(1)}\0\0\0${flags}${zeros(8)}`;
const TAGS_BEHIND = `${ape("\xa0")}${PLACE}${ape("\x80")}${`TAG${PLACE}`.padEnd(128)}`;
/**
 * The tag claims far more bytes than the file has, so nothing may be cut.
 */
const BROKEN_MP3 = `ID3\x03\0\0\x7f\x7f\x7f\x7f${SOUND}`;

it.each([
  ["a WAV", wav(chunk), wav(junk)],
  ["a long WAV", longWav(6, chunk("LIST", INFO)), longWav(6, junk("LIST", INFO))],
  ["an AVI", avi(chunk), avi(junk)],
  ["a FLAC behind a tag", ID3 + flac(block), flac(padding)],
  ["an Ogg with several streams", ogg(noted), ogg(emptied)],
  ["an MP3", ID3 + SOUND + TAGS_BEHIND, SOUND],
  ["an MP3 whose tag is broken", BROKEN_MP3, BROKEN_MP3],
  ["a long WAV whose writer was stopped", STOPPED_LONG_WAV, STOPPED_LONG_WAV],
  ["a WAV whose length was never known", ENDLESS_WAV, ENDLESS_WAV],
  ["a WAV whose writer was stopped", STOPPED_WAV, STOPPED_WAV],
])("removes the metadata of %s, and nothing else", async (_, given, expected) => {
  const file = new File([Buffer.from(given, "latin1")], "recording");
  const cleaned = await withoutMetadata(file);
  expect(Buffer.from(await cleaned.arrayBuffer()).toString("latin1")).toBe(expected);
});
