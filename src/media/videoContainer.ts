import { textOf } from "./textOf";

const HEAD_BYTES = 512 * 1024;
const FTYP_RANGE = 256 * 1024;
const EXIF_RANGE = 4096;

const JPEG = /^\xff\xd8\xff/;
const MATROSKA = "\x1aE\xdf\xa3";
const MP4_OR_AVI = /^(?:.{4}ftyp|RIFF.{4}AVI )/s;
/** Pictures in the same kind of container as an MP4, such as HEIC and AVIF. */
const STILL = /^.{4}ftyp(?:hei[cxms]|hev[cx]|mif1|msf1|avif|avis)/s;

/**
 * Whether a file looks like an MP4, MOV, AVI, MKV or WebM video, whatever its name says: albums may hand out a
 * JPEG in place of a video.
 */
export async function localFileLooksLikeVideoContainer(file: Blob): Promise<boolean> {
  if (file.size < 12) return false;
  try {
    return looksLikeVideo(await file.slice(0, HEAD_BYTES).arrayBuffer());
  } catch {
    return false;
  }
}

function looksLikeVideo(bytes: ArrayBuffer): boolean {
  const head = textOf(bytes);
  if (JPEG.test(head) || STILL.test(head)) return false;
  if (head.startsWith(MATROSKA) || MP4_OR_AVI.test(head)) return true;
  return !/JFIF|Exif/.test(head.slice(0, EXIF_RANGE)) && head.slice(0, FTYP_RANGE).includes("ftyp");
}
