/*
 * Prefers the chosen picture as the cover, and falls back to the video's first frame if none was
 * chosen or reading it gave nothing.
 */
import { firstFrame } from "../../media/firstFrame";
import { readLocalFile } from "../../platform/readLocalFile";

export async function videoCover(video?: Blob, chosen?: string): Promise<File | undefined> {
  const cover = chosen ? await readLocalFile(chosen) : undefined;
  return cover ?? (video && firstFrame(video));
}
