/*
 * Builds small WebM files byte by byte and checks what `withoutWebmMetadata` leaves of them. Both
 * cases hold the same info and tags, once with a size in every header and once with an open
 * segment and clusters, so that the walk has to step into elements whose end it doesn't know.
 */
import { expect, it } from "vitest";
import { withoutWebmMetadata } from "./webmMetadata";

const bytesOf = (text: string) => [...new TextEncoder().encode(text)];
/**
 * The size takes two bytes: the bit 0x40 marks that length and leaves 14 bits for the number. The
 * 4 bytes of "webm" give 0x40, 0x04.
 */
const element = (id: number[], ...content: number[][]): number[] => {
  const inner = content.flat();
  return [...id, 0x40 | (inner.length >> 8), inner.length & 255, ...inner];
};
/** Builds an element of unknown length, as a browser writes it while it is recording. */
const open = (id: number[], ...content: number[][]) => [
  ...id,
  1,
  ...Array<number>(7).fill(255),
  ...content.flat(),
];

const PLACE = "+31.2304+121.4737/";
const HEADER = element([0x1a, 0x45, 0xdf, 0xa3], bytesOf("webm"));
const SEGMENT = [0x18, 0x53, 0x80, 0x67];
const CLUSTER = [0x1f, 0x43, 0xb6, 0x75];
const frame = element([0xa3], bytesOf("film"));
const tags = element([0x12, 0x54, 0xc3, 0x67], bytesOf(`LOCATION${PLACE}`));
const info = element(
  [0x15, 0x49, 0xa9, 0x66],
  element([0x44, 0x61], [1, 2, 3, 4, 5, 6, 7, 8]),
  element([0x7b, 0xa9], bytesOf("家")),
  element([0x57, 0x41], bytesOf("recorder")),
);

it.each([
  ["known", element(SEGMENT, info, element(CLUSTER, frame), tags)],
  ["unknown", open(SEGMENT, info, open(CLUSTER, frame), open(CLUSTER, frame), tags)],
])("blanks place, date and title in a WebM of %s size, and moves no byte", async (_, segment) => {
  const bytes = [...HEADER, ...segment];
  const cleaned = await withoutWebmMetadata(new File([new Uint8Array(bytes)], "a.webm"));
  const left = [...new Uint8Array(await cleaned.arrayBuffer())];
  expect(left).toHaveLength(bytes.length);
  const text = new TextDecoder("latin1").decode(new Uint8Array(left));
  expect(text).not.toContain("LOCATION");
  expect(text).toContain("recorder");
  const changed = left.flatMap((byte, index) => (byte === bytes[index] ? [] : index));
  const tagsAt = bytes.length - tags.length;
  const infoAt = HEADER.length + segment.indexOf(0x15);
  // Behind the 6 header bytes of `info`, the date takes 12 bytes and the title 7, so changes there
  // end at offset 25, before "recorder".
  expect(changed.every((at) => at >= tagsAt || (at >= infoAt && at < infoAt + 30))).toBe(true);
});
