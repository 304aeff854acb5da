const PATIENCE_MS = 10_000;
const LONGEST_SIDE = 1280;
const JPEG_QUALITY = 0.85;

/** The picture that a video begins with, as a JPEG. Nothing for a video that this browser can't show. */
export async function firstFrame(file: Blob): Promise<File | undefined> {
  const video = document.createElement("video");
  video.muted = true;
  video.playsInline = true;
  video.preload = "auto";
  const url = URL.createObjectURL(file);
  try {
    await new Promise((resolve, reject) => {
      video.addEventListener("loadeddata", resolve);
      video.addEventListener("error", reject);
      setTimeout(reject, PATIENCE_MS);
      video.src = url;
    });
    const { videoWidth: width, videoHeight: height } = video;
    const scale = Math.min(1, LONGEST_SIDE / Math.max(width, height));
    const canvas = new OffscreenCanvas(Math.round(width * scale), Math.round(height * scale));
    canvas.getContext("2d")!.drawImage(video, 0, 0, canvas.width, canvas.height);
    const picture = await canvas.convertToBlob({ type: "image/jpeg", quality: JPEG_QUALITY });
    return new File([picture], "cover.jpg", { type: picture.type });
  } catch {
    return undefined;
  } finally {
    video.removeAttribute("src");
    URL.revokeObjectURL(url);
  }
}
