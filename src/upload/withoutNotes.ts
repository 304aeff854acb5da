import type { PlainFile } from "../api/PlainFile";
import { withoutFilmNotes } from "../media/filmNotes";
import { withoutFlacNotes } from "../media/flacNotes";
import { limitImageSize } from "../media/limitImageSize";
import { withoutOggNotes } from "../media/oggNotes";
import { withoutRiffNotes } from "../media/riffNotes";
import { withoutSoundTags } from "../media/soundTags";
import { textOf } from "../media/textOf";
import { withoutWebmNotes } from "../media/webmNotes";
import { mediaTypeOf } from "./fileTypes";
import { LocalFileError } from "./uploadErrors";

/** Functions that remove metadata, by a file's first four characters. All other types count as MP4. */
const CLEANERS = new Map([
  ["\x1aEß£", withoutWebmNotes],
  ["RIFF", withoutRiffNotes],
  ["RF64", withoutRiffNotes],
  ["fLaC", withoutFlacNotes],
  ["OggS", withoutOggNotes],
]);

/** Removes where, when and with what device a picture, video or sound was made. */
export async function withoutNotes(file: File): Promise<PlainFile> {
  const isPicture = mediaTypeOf(file.name)?.startsWith("image/");
  try {
    return (await (isPicture ? limitImageSize(file) : recordedPlainly(file))) as PlainFile;
  } catch (error) {
    throw new LocalFileError((error as Error).message);
  }
}

async function recordedPlainly(file: File): Promise<File> {
  const recording = await withoutSoundTags(file);
  const start = textOf(await recording.slice(0, 4).arrayBuffer());
  return (CLEANERS.get(start) ?? withoutFilmNotes)(recording);
}
