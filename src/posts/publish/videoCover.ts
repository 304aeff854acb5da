import { firstFrame } from "../../media/firstFrame";
import { readLocalFile } from "../../platform/readLocalFile";

/** The cover that the author has chosen for a video, or the video's first frame where that file is gone. */
export async function videoCover(video?: Blob, chosen?: string): Promise<File | undefined> {
  const cover = chosen ? await readLocalFile(chosen) : undefined;
  return cover ?? (video && firstFrame(video));
}
