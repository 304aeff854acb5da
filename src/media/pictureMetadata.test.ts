import { expect, it } from "vitest";
import { factsOf } from "./pictureMetadata";

const bytesOf = (text: string) => [...new TextEncoder().encode(text)];

const part = (marker: number, text: string) => [0xff, marker, 0, text.length + 2, ...bytesOf(text)];
const jpeg = (...parts: number[][]) => [
  0xff,
  0xd8,
  ...parts.flat(),
  ...part(0xda, "the picture"),
  0xff,
  0xd9,
];
const JFIF = part(0xe0, "JFIF");

const chunk = (name: string, text: string) =>
  bytesOf(`\0\0\0${String.fromCharCode(text.length)}${name}${text}\0\0\0\0`);
const png = (...chunks: number[][]) => [
  0x89,
  ...bytesOf("PNG\r\n\x1a\n"),
  ...chunks.flat(),
  ...chunk("IEND", ""),
];

const piece = (name: string, text: string) =>
  bytesOf(`${name}${String.fromCharCode(text.length)}\0\0\0${text}${"\0".repeat(text.length % 2)}`);
const webp = (flags: number, ...pieces: number[][]) => {
  const inner = [
    ...bytesOf("WEBP"),
    ...piece("VP8X", String.fromCharCode(flags)),
    ...pieces.flat(),
  ];
  return [...bytesOf("RIFF"), inner.length, 0, 0, 0, ...inner];
};

/** Exif data with the orientation as its only entry, followed by a text that stands for a place. */
const exif = (orientation: number) =>
  `Exif\0\0MM\0*\0\0\0\x08\0\x01\x01\x12\0\x03\0\0\0\x01\0${String.fromCharCode(orientation)}\0\0 place`;

const [IHDR, IDAT] = [chunk("IHDR", "size"), chunk("IDAT", "picture")];

const gif = (...blocks: string[]) => [
  ...Buffer.from(`GIF89a\x01\0\x01\0\x80\0\0colour${blocks.join("")};`, "latin1"),
];
const [LOOP, DELAY] = ["!\xff\x0bNETSCAPE2.0\x03\x01\x03\0\0", "!\xf9\x04\0\x0a\0\0\0"];
const IMAGE = ",\0\0\0\0\x01\0\x01\0\x80!!!!!!\x02\x02!\xfe\x01;\0";
const [COMMENT, XMP] = ["!\xfe\x05place\x04date\0", "!\xff\x0bXMP DataXMP\x05place\0"];
const PLAIN_GIF = gif(LOOP, DELAY, IMAGE, DELAY, IMAGE);
const PLAIN_JPEG = jpeg(JFIF, part(0xe2, "ICC_PROFILE"), part(0xc0, "frame"));
const [MOTION, STILL] = [piece("ANIM", "8"), piece("VP8 ", "abc")];

it.each([
  ["a plain JPEG", PLAIN_JPEG, PLAIN_JPEG],
  ["a photo with its place", jpeg(JFIF, part(0xe1, exif(1)), part(0xfe, "words")), jpeg(JFIF)],
  ["a photo that lies on its side", jpeg(JFIF, part(0xe1, exif(6))), undefined],
  ["a photo with broken metadata", jpeg(JFIF, part(0xe1, "Exif with a place")), undefined],
  ["a photo with a film behind it", jpeg(part(0xe2, "MPF\0 and more")), undefined],
  ["a photo with a filling byte", jpeg([0xff], JFIF), undefined],
  ["a photo with a word behind it", [...PLAIN_JPEG, ...bytesOf("place")], undefined],
  ["a PNG with metadata", png(IHDR, chunk("tEXt", "place"), IDAT), png(IHDR, IDAT)],
  ["a PNG that lies on its side", png(IHDR, chunk("eXIf", exif(8)), IDAT), undefined],
  ["a PNG with the rest of a larger one behind it", [...png(IHDR, IDAT), ...IDAT], png(IHDR, IDAT)],
  ["a WebP with metadata", webp(0x14, STILL, piece("XMP ", "place")), webp(0x10, STILL)],
  ["an animated WebP", webp(0xa, MOTION, STILL, piece("EXIF", exif(6))), webp(2, MOTION, STILL)],
  ["a WebP with a word behind it", [...webp(0, STILL), ...bytesOf("the place")], webp(0, STILL)],
  ["a GIF", gif(COMMENT, LOOP, XMP, DELAY, IMAGE, COMMENT, DELAY, IMAGE), PLAIN_GIF],
  ["a GIF with a word behind it", [...PLAIN_GIF, ...bytesOf("the place")], PLAIN_GIF],
  ["an unknown kind of file", bytesOf("another kind of file"), undefined],
])("removes the metadata, or finds that it can't: %s", (_, bytes, expected) => {
  const { plain } = factsOf(new Uint8Array(bytes));
  expect(plain?.flatMap((each) => [...each])).toEqual(expected);
});

it.each([
  ["PNG", png(IHDR, chunk("acTL", "8"), IDAT), png(IHDR, IDAT)],
  ["WebP", webp(2, MOTION, STILL), webp(0, STILL)],
])("tells an animated %s from a still one", (_, moving, still) => {
  expect(factsOf(new Uint8Array(moving)).isMoving).toBe(true);
  expect(factsOf(new Uint8Array(still)).isMoving).toBe(false);
});
