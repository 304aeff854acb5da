import { existsSync } from "node:fs";
import { fileURLToPath } from "node:url";

const FILM_FOLDER = fileURLToPath(new URL("./films", import.meta.url));
/** Sample clips and videos made by AI. Each has its cover as a JPEG beside it. */
const COVERED = /^\/media\/(?:clips|storage\/[\w-]+\/made)\/[\w-]+\.mp4$/;

export function coverOf(videoUrl: string): string | undefined {
  if (COVERED.test(videoUrl)) return videoUrl.replace(/mp4$/, "jpg");
  const film = /\/media\/films\/([a-z\d/-]+?)(?:\.mp4|\/index\.m3u8)$/.exec(videoUrl)?.[1];
  return film && existsSync(`${FILM_FOLDER}/${film}.webp`)
    ? `/media/films/${film}.webp`
    : undefined;
}
