import type { PlainFile } from "../api/PlainFile";
import { withoutFilmNotes } from "../media/filmNotes";
import { limitImageSize } from "../media/limitImageSize";
import { isWebm, withoutWebmNotes } from "../media/webmNotes";
import { mediaTypeOf } from "./fileTypes";
import { LocalFileError } from "./uploadErrors";

/** Takes out where, when and with what a picture, a film or a sound was made. */
export async function withoutNotes(file: File): Promise<PlainFile> {
  const isPicture = mediaTypeOf(file.name)?.startsWith("image/");
  return (await (isPicture ? drawnPlainly(file) : withoutSoundTags(file))) as PlainFile;
}

async function drawnPlainly(picture: File): Promise<File> {
  try {
    return await limitImageSize(picture);
  } catch (error) {
    throw new LocalFileError((error as Error).message);
  }
}

/** An MP3 has its notes before the sound, and older ones behind it. */
async function withoutSoundTags(file: File): Promise<File> {
  const head = new Uint8Array(await file.slice(0, 10).arrayBuffer());
  if (isWebm(head)) return withoutWebmNotes(file);
  const last = await file.slice(-OLD_TAG_BYTES).text();
  const from = textOf(head.subarray(0, 3)) === "ID3" ? 10 + sizeIn(head.subarray(6)) : 0;
  const end = last.startsWith("TAG") ? file.size - OLD_TAG_BYTES : file.size;
  if (from === 0 && end === file.size) return withoutFilmNotes(file);
  const { name, type, lastModified } = file;
  return new File([file.slice(from, end)], name, { type, lastModified });
}

const OLD_TAG_BYTES = 128;
const textOf = (bytes: Uint8Array) => String.fromCharCode(...bytes);
/** Seven bits in each byte. */
const sizeIn = (bytes: Uint8Array) => bytes.reduce((size, byte) => size * 128 + byte, 0);
