import { textOf } from "./textOf";
import { type Patch, withPatches } from "./withPatches";

const HEADER_BYTES = 8;
const JUNK = new TextEncoder().encode("JUNK");
/** Chunks to search inside. `LIST INFO` is metadata, and is blanked whole. */
const HOLDER = /^(?:RIFF|RF64|LIST).{4}(?:WAVE|AVI |AVIX|hdrl|strl|odml|rec )/s;
const FILM = /^LIST.{4}movi/s;
/** Matches the header of a stream of texts, such as a dashcam's GPS positions. */
const TEXTS = /^strh.{4}txts/s;
/** Chunks that playback needs. Cameras write metadata even into "JUNK". */
const NEEDED =
  /^(?:fmt |fact|ds64|data|avih|strh|strf|vprp|indx|dmlh|idx1|ix\d\d|\d\d(?!tx)|LIST.{4}(?:movi|wavl))/s;
/**
 * Matches a chunk of sound or pictures with size 0, as an interrupted recording leaves it. Such a chunk goes on
 * to the end of the file.
 */
const OPEN = /^(?:data|LIST)\0{4}/;

/** In a long WAV file, the real size of "data" is in "ds64". */
const SIZE_ELSEWHERE = 0xffffffff;

/** Blanks metadata in a WAV or AVI file. All other bytes keep their offset. */
export async function withoutRiffMetadata(file: File): Promise<File> {
  const patches: Patch[] = [];
  let hasTexts = false;
  let soundSize = file.size;
  for (let at = 0; at + HEADER_BYTES <= file.size;) {
    const from = at + HEADER_BYTES;
    const head = await file.slice(at, from + 4).arrayBuffer();
    const start = textOf(head);
    if (!/^[ -~]{4}/.test(start) || OPEN.test(start)) break;
    hasTexts ||= TEXTS.test(start);
    if (HOLDER.test(start) || (hasTexts && FILM.test(start))) {
      at = from + 4;
      continue;
    }
    if (start.startsWith("ds64")) soundSize = await soundSizeIn(file, from);
    const toldSize = new DataView(head).getUint32(4, true);
    const size = toldSize === SIZE_ELSEWHERE ? soundSize : toldSize;
    if (!NEEDED.test(start)) {
      const blank = new Uint8Array(Math.min(size, file.size - from));
      patches.push({ at, bytes: JUNK }, { at: from, bytes: blank });
    }
    at = from + size + (size % 2);
  }
  return withPatches(file, patches);
}

async function soundSizeIn(file: File, ds64: number): Promise<number> {
  const bytes = await file.slice(ds64 + 8, ds64 + 16).arrayBuffer();
  // An interrupted recording leaves 0 here.
  return (bytes.byteLength === 8 && Number(new DataView(bytes).getBigUint64(0, true))) || file.size;
}
