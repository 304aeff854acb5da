/** A part of an MP4 file: its length, its type, and what it holds. */
interface Box {
  readonly type: string;
  readonly body: Buffer;
  /** Where the body stands in the file. */
  readonly start: number;
}

const CONTAINERS = new Set(["moov", "trak", "edts", "mdia", "minf"]);

/** Where the boxes that hold a duration keep it. */
const DURATIONS: Record<string, number> = { mvhd: 16, tkhd: 20, mdhd: 16, elst: 8 };

/** How long one entry of each table of samples is. */
const TABLES: Record<string, number> = { stts: 8, stss: 4, stsc: 12, stco: 4 };

/**
 * Plays several MP4 files one after the other as one, without encoding anew. They must come from
 * the same encoder with the same settings, and have their "moov" before the media.
 */
export function joinMp4(files: readonly Buffer[]): Buffer {
  const clips = files.map((file) => {
    const boxes = boxesIn(file);
    return { head: boxNamed(boxes, "moov"), media: boxNamed(boxes, "mdat"), file };
  });
  const opening = write("ftyp", boxNamed(boxesIn(files[0]!), "ftyp").body);
  const media = write("mdat", Buffer.concat(clips.map((clip) => clip.media.body)));
  const writeHead = (mediaStart: number) => {
    let start = mediaStart;
    const shifts = clips.map((clip) => {
      const shift = start - clip.media.start;
      start += clip.media.body.length;
      return shift;
    });
    return join(
      clips.map((clip) => clip.head),
      shifts,
    );
  };
  // The head tells where the media start, and that depends on the head's own length.
  const headLength = writeHead(0).length;
  return Buffer.concat([opening, writeHead(opening.length + headLength + 8), media]);
}

/** Makes one box of those that stand at the same place in each file. */
function join(boxes: readonly Box[], shifts: readonly number[]): Buffer {
  const { type, body } = boxes[0]!;
  if (type === "stbl") return joinSamples(boxes, shifts);
  if (CONTAINERS.has(type)) {
    const inner = boxes.map((box) => boxesIn(box.body));
    const joined = inner[0]!.map((_, index) =>
      join(
        inner.map((each) => each[index]!),
        shifts,
      ),
    );
    return write(type, Buffer.concat(joined));
  }
  const copy = Buffer.from(body);
  const at = DURATIONS[type];
  if (at) copy.writeUInt32BE(sum(boxes.map((box) => box.body.readUInt32BE(at))), at);
  return write(type, copy);
}

function joinSamples(tracks: readonly Box[], shifts: readonly number[]): Buffer {
  const inner = tracks.map((track) => boxesIn(track.body));
  const samples = inner.map((boxes) => boxNamed(boxes, "stsz").body.readUInt32BE(8));
  const chunks = inner.map((boxes) => boxNamed(boxes, "stco").body.readUInt32BE(4));
  /** By how much the first number of each entry grows: a sample, a chunk, or a place in the file. */
  const growth: Record<string, readonly number[]> = {
    stss: runningTotals(samples),
    stsc: runningTotals(chunks),
    stco: shifts,
  };

  const joined = inner[0]!.map(({ type, body }) => {
    const bodies = inner.map((boxes) => boxNamed(boxes, type).body);
    if (type === "stsz") return write(type, joinTable(bodies, 8, 4));
    const entryLength = TABLES[type];
    return write(type, entryLength ? joinTable(bodies, 4, entryLength, growth[type]) : body);
  });
  return write("stbl", Buffer.concat(joined));
}

/** Puts tables behind each other. Their entries follow the count, which stands at `countAt`. */
function joinTable(
  tables: readonly Buffer[],
  countAt: number,
  entryLength: number,
  growth?: readonly number[],
): Buffer {
  const start = Buffer.from(tables[0]!.subarray(0, countAt + 4));
  start.writeUInt32BE(sum(tables.map((table) => table.readUInt32BE(countAt))), countAt);
  const entries = tables.map((table, index) => {
    const copy = Buffer.from(table.subarray(countAt + 4));
    const grown = growth?.[index] ?? 0;
    if (grown !== 0)
      for (let at = 0; at < copy.length; at += entryLength)
        copy.writeUInt32BE(copy.readUInt32BE(at) + grown, at);
    return copy;
  });
  return Buffer.concat([start, ...entries]);
}

function boxesIn(bytes: Buffer): Box[] {
  const boxes: Box[] = [];
  for (let at = 0; at < bytes.length;) {
    const length = bytes.readUInt32BE(at);
    const type = bytes.toString("latin1", at + 4, at + 8);
    boxes.push({ type, body: bytes.subarray(at + 8, at + length), start: at + 8 });
    at += length;
  }
  return boxes;
}

function boxNamed(boxes: readonly Box[], type: string): Box {
  const box = boxes.find((each) => each.type === type);
  if (!box) throw new Error(`No "${type}" in the MP4 file`);
  return box;
}

function write(type: string, body: Buffer): Buffer {
  const start = Buffer.alloc(8);
  start.writeUInt32BE(body.length + 8);
  start.write(type, 4, "latin1");
  return Buffer.concat([start, body]);
}

const sum = (numbers: readonly number[]): number =>
  numbers.reduce((total, each) => total + each, 0);

/** For each number, the sum of those before it. */
const runningTotals = (numbers: readonly number[]): number[] =>
  numbers.map((_, index) => sum(numbers.slice(0, index)));
