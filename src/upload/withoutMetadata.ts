import type { PlainFile } from "../api/PlainFile";
import { withoutMp4Metadata } from "../media/mp4Metadata";
import { withoutFlacMetadata } from "../media/flacMetadata";
import { limitImageSize } from "../media/limitImageSize";
import { withoutOggMetadata } from "../media/oggMetadata";
import { withoutRiffMetadata } from "../media/riffMetadata";
import { withoutSoundTags } from "../media/soundTags";
import { textOf } from "../media/textOf";
import { withoutWebmMetadata } from "../media/webmMetadata";
import { mediaTypeOf } from "./fileTypes";
import { LocalFileError } from "./LocalFileError";

/** By the first four bytes. All other recordings count as MP4. */
const CLEANERS = new Map([
  ["\x1aEß£", withoutWebmMetadata],
  ["RIFF", withoutRiffMetadata],
  ["RF64", withoutRiffMetadata],
  ["fLaC", withoutFlacMetadata],
  ["OggS", withoutOggMetadata],
]);

/** Removes data about where, when and with what device a file was made. May also shrink a picture. */
export async function withoutMetadata(file: File): Promise<PlainFile> {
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
  return (CLEANERS.get(start) ?? withoutMp4Metadata)(recording);
}
