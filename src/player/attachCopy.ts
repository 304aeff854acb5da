import { when } from "mobx";
import type { Scope } from "../kernel/Scope";
import { compatCopies } from "../media/compat/compatCopies";
import { contentAddress } from "./contentAddress";

export interface CopyPlayer {
  /** Whether the video should play. It isn't converted before. */
  isWanted: () => boolean;
  onTranscoding: (isTranscoding: boolean) => void;
  /** Called when the player must load the finished copy anew. */
  onKept: () => void;
}

/** Plays a converted copy of a video that the browser can't decode, even while the copy is being made. */
export async function attachCopy(
  video: HTMLVideoElement,
  url: string,
  source: Scope,
  { isWanted, onTranscoding, onKept }: CopyPlayer,
): Promise<void> {
  const kept = await compatCopies.find(url).catch(() => undefined);
  if (source.ended) return;
  if (kept) {
    video.src = contentAddress(kept, source);
    return;
  }

  await when(isWanted, { signal: source.signal });
  onTranscoding(true);
  const { playNewCopy } = await import("./playNewCopy");
  const isWhole = await playNewCopy(video, url, source);
  if (isWhole) onTranscoding(false);
  else if (!source.ended) onKept();
}
