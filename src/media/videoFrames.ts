import { transcode } from "./compat/transcode";

const WIDTH = 720;
/** A seek to this position makes the browser load the first frame. */
const FIRST_SECONDS = 0.001;
/** The very end of a video may have no frame, so the last one is taken this long before it. */
const BEFORE_THE_END_SECONDS = 0.05;
/** Safari may fail to decode a video after a seek to the frame that it already shows. */
const NEAR_SECONDS = 0.1;

/** Some browsers neither load a video nor report an error. Without progress, waiting ends after this time. */
const PATIENCE_MS = 8000;
const TOO_LATE = "TimeoutError";

/**
 * The frames are evenly spread from the beginning of the video to its end. They end at the first one that can't
 * be read, since waiting for each of the others would take long.
 */
export async function* videoFrames(
  source: Blob | string,
  count: number,
  signal: AbortSignal,
): AsyncGenerator<Blob> {
  const url = typeof source === "string" ? source : URL.createObjectURL(source);
  const video = document.createElement("video");
  try {
    await openVideo(video, url).catch(async (error: Error) => {
      if (error.name === TOO_LATE) throw error;
      await openVideo(video, URL.createObjectURL(await readableCopy(url, signal)));
    });
    const end = Math.max(video.duration - BEFORE_THE_END_SECONDS, 0);
    for (let index = 0; index < count && !signal.aborted; index++) {
      const frame = await frameAt(video, (end * index) / (count - 1)).catch(() => undefined);
      if (!frame) return;
      yield frame;
    }
  } finally {
    if (video.src !== url) URL.revokeObjectURL(video.src);
    if (url !== source) URL.revokeObjectURL(url);
    // Frees the video's decoder, of which phones have few.
    video.removeAttribute("src");
    video.load();
  }
}

export async function openVideo(video: HTMLVideoElement, url: string): Promise<void> {
  video.crossOrigin = "anonymous";
  video.muted = true;
  video.playsInline = true;
  video.preload = "auto";
  video.src = url;
  // iPhones load no frame of a hidden video unless it plays. In low power mode they may refuse to play it,
  // but load a frame after a seek.
  const playing = video.play().catch(() => void (video.currentTime = FIRST_SECONDS));
  await next(video, "loadeddata");
  await playing;
  video.pause();
  if (video.duration === Infinity) await findEnd(video);
  if (!video.videoWidth || !Number.isFinite(video.duration)) throw new Error("视频没有画面");
}

/** A video that a browser has recorded may have no known length until somebody seeks to its end. */
async function findEnd(video: HTMLVideoElement): Promise<void> {
  video.currentTime = Number.MAX_SAFE_INTEGER;
  await next(video, "seeked");
}

async function readableCopy(url: string, signal: AbortSignal): Promise<Blob> {
  const { parts } = await transcode(new URL(url, location.href).href, signal);
  return new Response(parts, { headers: { "content-type": "video/mp4" } }).blob();
}

export async function frameAt(video: HTMLVideoElement, seconds: number): Promise<Blob> {
  if (Math.abs(video.currentTime - seconds) > NEAR_SECONDS) video.currentTime = seconds;
  while (video.seeking) await next(video, "seeked");
  const height = Math.round((WIDTH * video.videoHeight) / video.videoWidth);
  const canvas = new OffscreenCanvas(WIDTH, height);
  canvas.getContext("2d")!.drawImage(video, 0, 0, WIDTH, height);
  return canvas.convertToBlob({ type: "image/jpeg", quality: 0.9 });
}

/** Throws if the video fails, or loads nothing for `PATIENCE_MS`. */
function next(video: HTMLVideoElement, event: "loadeddata" | "seeked"): Promise<void> {
  return new Promise((resolve, reject) => {
    const ending = new AbortController();
    const on = (type: string, listener: () => void) =>
      video.addEventListener(type, listener, { signal: ending.signal });
    const end = (settle: () => void) => () => {
      ending.abort();
      clearTimeout(patience);
      settle();
    };
    const giveUp = end(() => reject(new DOMException("视频没有响应", TOO_LATE)));
    let patience = setTimeout(giveUp, PATIENCE_MS);
    on("progress", () => {
      clearTimeout(patience);
      patience = setTimeout(giveUp, PATIENCE_MS);
    });
    on(event, end(resolve));
    on(
      "error",
      end(() => reject(new Error("视频无法读取"))),
    );
  });
}
