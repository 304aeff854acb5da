/** A phone may load nothing of a video that nobody sees. */
const PATIENCE_MS = 5000;

/** In seconds. Nothing for a video that this browser can't read: the server may still know it. */
export async function videoDuration(file: Blob): Promise<number | undefined> {
  const url = URL.createObjectURL(file);
  const video = document.createElement("video");
  video.preload = "metadata";
  try {
    await new Promise((resolve, reject) => {
      video.addEventListener("loadedmetadata", resolve);
      video.addEventListener("error", reject);
      setTimeout(reject, PATIENCE_MS);
      video.src = url;
    });
    return Number.isFinite(video.duration) ? video.duration : undefined;
  } catch {
    return undefined;
  } finally {
    URL.revokeObjectURL(url);
  }
}
