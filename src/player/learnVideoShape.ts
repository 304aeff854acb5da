import { runInAction } from "mobx";
import { KeyedQueue } from "../kernel/KeyedQueue";
import { Scope } from "../kernel/Scope";
import { attachVideo } from "./attachVideo";
import { videoShapes } from "./videoShapes";

const PATIENCE_MS = 12_000;

const queue = new KeyedQueue();
const tried = new Set<string>();

/**
 * Loads the beginning of a video that doesn't play yet, so that its place can have the right shape. Loads one
 * video after another. The returned function takes this one out of the queue.
 */
export function learnVideoShape(url: string): () => void {
  const waiting = new Scope();
  void queue.run("shapes", async () => {
    if (!url || waiting.ended || tried.has(url) || videoShapes.has(url)) return;
    tried.add(url);
    await load(url);
  });
  return () => waiting.end();
}

async function load(url: string): Promise<void> {
  const source = new Scope();
  const video = document.createElement("video");
  video.muted = true;
  video.preload = "metadata";
  await new Promise<void>((resolve) => {
    source.after(PATIENCE_MS, resolve);
    for (const end of ["loadedmetadata", "error"]) video.addEventListener(end, () => resolve());
    attachVideo(video, url, source, resolve);
  });
  const { videoWidth, videoHeight } = video;
  if (videoHeight > 0) runInAction(() => videoShapes.set(url, videoWidth / videoHeight));
  source.end();
  // Frees the video's decoder, of which phones have few.
  video.removeAttribute("src");
  video.load();
}
