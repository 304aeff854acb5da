/*
 * Tests `withoutMp4Metadata` on tiny MP4 files that are built byte by byte. `long` and `box` write
 * the numbers and the nested boxes, and `track` adds the tables that tell where its samples lie.
 * One test puts places and times among the film's samples and checks that they vanish while the
 * film stays where it was. The other checks that unreadable files come back untouched.
 */
import { expect, it } from "vitest";
import { withoutMp4Metadata } from "./mp4Metadata";

const bytesOf = (text: string) => [...new TextEncoder().encode(text)];
/**
 * Writes each number as four bytes, the highest first. The upper two are always 0, so numbers must
 * stay below 65536.
 */
const long = (...numbers: number[]) => numbers.flatMap((each) => [0, 0, each >> 8, each & 255]);
const box = (type: string, ...content: number[][]): number[] => {
  const inner = content.flat();
  // The length includes the 8 bytes of length and type: `START` has 4 bytes of content and begins
  // with 12.
  return [...long(inner.length + 8), ...bytesOf(type), ...inner];
};

/**
 * The times of creation and change in a header. Their last bytes are the letters "Q" and "Z",
 * which the test can search for in the text.
 */
const MADE = long(0x51, 0x5a);
const header = (type: string, id: number) => box(type, long(0), MADE, long(id), long(0));

/** Builds a track in which each chunk holds one sample. */
function track(id: number, handler: string, samples: readonly { at: number; length: number }[]) {
  // Each table begins with a zero for version and flags. The second zero in "stsz" says that the
  // samples differ in size, so their sizes follow one by one.
  const table = box(
    "stbl",
    box("stsc", long(0, 1, 1, 1, 1)),
    box("stsz", long(0, 0, samples.length, ...samples.map(({ length }) => length))),
    box("stco", long(0, samples.length, ...samples.map(({ at }) => at))),
  );
  const kind = box("hdlr", long(0, 0), bytesOf(handler), long(0));
  return box("trak", header("tkhd", id), box("mdia", kind, box("minf", table)));
}

const START = box("ftyp", bytesOf("isom"));
const PLACE = "+31.2304+121.4737/";
const SAMPLES = box("mdat", bytesOf(`film one${PLACE}film two${PLACE}`));
/**
 * Turns an offset within the content of "mdat" into a position in the file: offset 0 is byte 12 +
 * 8 = 20.
 */
const sampleAt = (offset: number, length: number) => ({ at: START.length + 8 + offset, length });

it("blanks everything but pictures and sound, and moves no byte", async () => {
  const film = track(1, "vide", [sampleAt(0, 8), sampleAt(8 + PLACE.length, 8)]);
  const places = track(2, "meta", [sampleAt(8, 18), sampleAt(16 + PLACE.length, 18)]);
  const notes = box("udta", box("©xyz".slice(1), bytesOf(PLACE)));
  const bytes = [
    ...START,
    ...SAMPLES,
    ...box("moov", header("mvhd", 0), film, places, notes),
    ...box("uuid", bytesOf(`Acme phone ${PLACE}`)),
  ];
  const given = new File([new Uint8Array(bytes)], "film.mp4", { lastModified: 7 });
  const file = await withoutMp4Metadata(given);
  const text = await file.text();

  expect(file).toMatchObject({ name: "film.mp4", size: given.size, lastModified: 7 });
  expect(text).not.toMatch(/31\.23|Acme|[QZ]/);
  const former = await given.text();
  // "stco" holds positions counted from the start of the file, so the samples are found only if
  // nothing moves.
  for (const part of ["film one", "film two", "stsc", "vide"])
    expect(text.indexOf(part)).toBe(former.indexOf(part));
});

// The broken video announces a "moov" box of 4000 bytes but ends soon after.
it.each([
  ["another kind of file", bytesOf("a recording of another kind")],
  ["a broken video", [...START, ...long(4000), ...bytesOf("moov"), ...bytesOf("and no more")]],
])("doesn't change %s", async (_, bytes) => {
  const file = new File([new Uint8Array(bytes)], "film.mp4");
  // `toBe` asks for the very same object, not an equal copy.
  expect(await withoutMp4Metadata(file)).toBe(file);
});
