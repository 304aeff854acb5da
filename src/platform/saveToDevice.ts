import { hintsFromUserAgent } from "./deviceHints";

/** A browser reads the file while it saves it, and doesn't tell when it has done so. */
const SAVING_MS = 60_000;

/**
 * Hands a file to the phone, for its album or its downloads. Gives false if the person changed
 * their mind.
 */
export async function saveToDevice(content: Blob, name: string): Promise<boolean> {
  const file = new File([content], name, { type: content.type });
  // On iOS only the share sheet leads to the album; elsewhere a download does.
  const isApple = hintsFromUserAgent(navigator.userAgent).platform === "iOS";
  if (isApple && navigator.canShare?.({ files: [file] })) {
    try {
      await navigator.share({ files: [file] });
      return true;
    } catch (error) {
      if (error instanceof DOMException && error.name === "AbortError") return false;
      // The tap that asked for it lies too far back for a share sheet.
    }
  }
  startDownload(file);
  return true;
}

function startDownload(file: File): void {
  const link = document.createElement("a");
  link.href = URL.createObjectURL(file);
  link.download = file.name;
  link.click();
  setTimeout(() => URL.revokeObjectURL(link.href), SAVING_MS);
}
