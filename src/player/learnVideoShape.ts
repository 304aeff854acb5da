import { KeyedQueue } from "../kernel/KeyedQueue";
import { Scope } from "../kernel/Scope";
import { attachVideo } from "./attachVideo";
import { videoShapes } from "./videoShapes";

const PATIENCE_MS = 12_000;

const queue = new KeyedQueue();
const asked = new Set<string>();

/** Loads the beginning of a video that doesn't play yet, so that its place can have the right shape. */
export function learnVideoShape(url: string): void {
  if (!url || asked.has(url)) return;
  asked.add(url);
  void queue.run("shapes", () => (videoShapes.has(url) ? undefined : load(url)));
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
  if (video.videoHeight > 0) videoShapes.set(url, video.videoWidth / video.videoHeight);
  source.end();
  // Frees the video's decoder, of which phones have few.
  video.removeAttribute("src");
  video.load();
}
