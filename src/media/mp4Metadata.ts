import { textOf } from "./textOf";
import { type Patch, withPatches } from "./withPatches";

/** A part of an MP4, MOV or M4A file. Offsets count from the start of the file or the `DataView`. */
interface Box {
  readonly type: string;
  readonly at: number;
  /** The offset of the content, behind the header. */
  readonly from: number;
  readonly end: number;
}

/** The length of the header of a box with a 64-bit size. */
const HEADER_BYTES = 16;
const HOLDERS = new Set(["moov", "trak", "mdia", "minf", "stbl", "moof", "traf"]);
const DATED = new Set(["mvhd", "tkhd", "mdhd"]);
const METADATA = new Set(["udta", "meta", "uuid"]);
const PICTURES_AND_SOUND = new Set(["vide", "soun", "auxv"]);

/** Blanks metadata in an MP4, MOV or M4A file. All other bytes keep their offset. */
export async function withoutMp4Metadata(file: File): Promise<File> {
  const patches: Patch[] = [];
  const goneTracks = new Set<number>();
  for await (const box of boxesOf(file)) {
    if (!HOLDERS.has(box.type) && !METADATA.has(box.type)) continue;
    const bytes = new Uint8Array(await file.slice(box.at, box.end).arrayBuffer());
    const samples = clean(new DataView(bytes.buffer), 0, bytes.length, goneTracks);
    patches.push({ at: box.at, bytes }, ...samples.map(blank));
  }
  return withPatches(file, patches);
}

const blank = ({ at, length }: Stretch): Patch => ({ at, bytes: new Uint8Array(length) });

async function* boxesOf(file: Blob): AsyncGenerator<Box> {
  for (let at = 0; at < file.size;) {
    const head = await file.slice(at, at + HEADER_BYTES).arrayBuffer();
    const box = boxAt(new DataView(head), 0, file.size - at);
    if (!box) return;
    yield { type: box.type, at, from: at + box.from, end: at + box.end };
    at += box.end;
  }
}

interface Stretch {
  readonly at: number;
  readonly length: number;
}

function clean(
  view: DataView<ArrayBuffer>,
  from: number,
  end: number,
  goneTracks: Set<number>,
): Stretch[] {
  return boxesIn(view, from, end).flatMap((box) => {
    if (DATED.has(box.type)) forgetTimes(view, box);
    if (box.type === "trak" && !isPictureOrSound(view, box)) {
      const samples = samplesOf(view, box);
      goneTracks.add(trackOf(view, box, "tkhd"));
      forget(view, box);
      return samples;
    }
    const isGone = box.type === "traf" && goneTracks.has(trackOf(view, box, "tfhd"));
    if (isGone || METADATA.has(box.type)) forget(view, box);
    else if (HOLDERS.has(box.type)) return clean(view, box.from, box.end, goneTracks);
    return [];
  });
}

function trackOf(view: DataView, holder: Box, type: "tkhd" | "tfhd"): number {
  const header = find(view, holder, type);
  if (!header) return 0;
  const isLong = type === "tkhd" && view.getUint8(header.from) === 1;
  const times = type === "tkhd" ? (isLong ? 16 : 8) : 0;
  return view.getUint32(header.from + 4 + times);
}

/** Fills a box's content with zeros, and gives the box the type "free", which players skip. */
function forget(view: DataView<ArrayBuffer>, { at, from, end }: Box): void {
  new Uint8Array(view.buffer).set(new TextEncoder().encode("free"), at + 4);
  new Uint8Array(view.buffer).fill(0, from, end);
}

/** Clears the dates of creation and change, which have four or eight bytes each. */
function forgetTimes(view: DataView<ArrayBuffer>, { from }: Box): void {
  const bytes = view.getUint8(from) === 1 ? 16 : 8;
  new Uint8Array(view.buffer).fill(0, from + 4, from + 4 + bytes);
}

function isPictureOrSound(view: DataView, track: Box): boolean {
  const handler = find(view, track, "mdia", "hdlr");
  return handler !== undefined && PICTURES_AND_SOUND.has(textAt(view, handler.from + 8));
}

function samplesOf(view: DataView, track: Box): Stretch[] {
  const table = find(view, track, "mdia", "minf", "stbl");
  const [sizes, runs] = [table && find(view, table, "stsz"), table && find(view, table, "stsc")];
  const places = table && (find(view, table, "stco") ?? find(view, table, "co64"));
  if (!sizes || !runs || !places) return [];

  const sizeOf = (sample: number) =>
    view.getUint32(sizes.from + 4) || view.getUint32(sizes.from + 12 + 4 * sample);
  const placeOf = (chunk: number) =>
    places.type === "stco"
      ? view.getUint32(places.from + 8 + 4 * chunk)
      : Number(view.getBigUint64(places.from + 8 + 8 * chunk));
  const runAt = (index: number) => runs.from + 8 + 12 * index;
  const runCount = view.getUint32(runs.from + 4);

  const stretches: Stretch[] = [];
  let [run, sample] = [0, 0];
  for (let chunk = 0; chunk < view.getUint32(places.from + 4); chunk++) {
    while (run + 1 < runCount && view.getUint32(runAt(run + 1)) <= chunk + 1) run++;
    let length = 0;
    for (let rest = view.getUint32(runAt(run) + 4); rest > 0; rest--) length += sizeOf(sample++);
    stretches.push({ at: placeOf(chunk), length });
  }
  return stretches;
}

function find(
  view: DataView,
  { from, end }: Box,
  type: string,
  ...inner: string[]
): Box | undefined {
  const found = boxesIn(view, from, end).find((box) => box.type === type);
  const [next, ...rest] = inner;
  return found && next ? find(view, found, next, ...rest) : found;
}

function boxesIn(view: DataView, from: number, end: number): Box[] {
  const boxes: Box[] = [];
  for (let at = from; at + 8 <= end;) {
    const box = boxAt(view, at, end);
    if (!box) break;
    boxes.push(box);
    at = box.end;
  }
  return boxes;
}

function boxAt(view: DataView, at: number, end: number): Box | undefined {
  if (view.byteLength < at + 8) return undefined;
  const size = view.getUint32(at);
  const isLong = size === 1 && view.byteLength >= at + HEADER_BYTES;
  const from = at + (isLong ? HEADER_BYTES : 8);
  // Size 0 means that the box goes on to the end.
  const ends = size === 0 ? end : at + (isLong ? Number(view.getBigUint64(at + 8)) : size);
  return ends >= from && ends <= end
    ? { type: textAt(view, at + 4), at, from, end: ends }
    : undefined;
}

const textAt = ({ buffer, byteOffset }: DataView, at: number) =>
  textOf(new DataView(buffer, byteOffset + at, 4));
