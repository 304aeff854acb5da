import { textOf } from "./textOf";
import { type Patch, withPatches } from "./withPatches";

const HEADER_BYTES = 8;
const JUNK = new TextEncoder().encode("JUNK");
/** Hold other parts, behind their own name. */
const HOLDER = /^(?:RIFF|RF64|LIST).{4}(?:WAVE|AVI |AVIX|hdrl|strl|odml|rec )/s;
const FILM = /^LIST.{4}movi/s;
/** The header of a stream of texts, such as the places that a car has passed. They lie all over the film. */
const TEXTS = /^strh.{4}txts/s;
/**
 * What it takes to play it, down to the single pictures. Cameras and programs write what they like into all
 * others, even into `JUNK`.
 */
const NEEDED =
  /^(?:fmt |fact|ds64|data|avih|strh|strf|vprp|indx|dmlh|idx1|ix\d\d|\d\d(?!tx)|LIST.{4}(?:movi|wavl))/s;
/** Sound or pictures whose writer was stopped before it knew their size: they go on to the end. */
const OPEN = /^(?:data|LIST)\0{4}/;

/** As `withoutFilmNotes`, for a WAV or an AVI. */
export async function withoutRiffNotes(file: File): Promise<File> {
  const patches: Patch[] = [];
  let hasTexts = false;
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
    const size = new DataView(head).getUint32(4, true);
    if (!NEEDED.test(start)) {
      const blank = new Uint8Array(Math.min(size, file.size - from));
      patches.push({ at, bytes: JUNK }, { at: from, bytes: blank });
    }
    at = from + size + (size % 2);
  }
  return withPatches(file, patches);
}
