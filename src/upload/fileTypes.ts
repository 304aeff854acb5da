/** `uploadFile` refuses files with other extensions. */
const TYPES = new Map([
  ["mp4", "video/mp4"],
  ["mov", "video/quicktime"],
  ["avi", "video/x-msvideo"],
  ["mkv", "video/x-matroska"],
  ["wmv", "video/x-ms-wmv"],
  ["flv", "video/x-flv"],
  ["webm", "video/webm"],
  ["jpg", "image/jpeg"],
  ["jpeg", "image/jpeg"],
  ["png", "image/png"],
  ["webp", "image/webp"],
  ["heic", "image/heic"],
  ["gif", "image/gif"],
  ["bmp", "image/bmp"],
  ["mp3", "audio/mpeg"],
  ["m4a", "audio/mp4"],
  ["wav", "audio/wav"],
  ["aac", "audio/aac"],
  ["flac", "audio/flac"],
  ["ogg", "audio/ogg"],
  ["opus", "audio/ogg"],
]);

/**
 * Takes what follows the last dot, in lower case: `Clip.final.MP4` gives `mp4`. A name without a
 * dot, or with one at its end, gives an empty text.
 */
export function endingOf(fileName: string): string {
  return /\.([^.]*)$/.exec(fileName)?.[1]?.toLowerCase() ?? "";
}

/**
 * Goes by the name alone and doesn't look at the content. An extension that isn't listed gives
 * undefined.
 */
export function mediaTypeOf(fileName: string): string | undefined {
  return TYPES.get(endingOf(fileName));
}
