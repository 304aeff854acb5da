import { when } from "mobx";
import type { Scope } from "../kernel/Scope";
import { compatCopies } from "../media/compat/compatCopies";
import { contentAddress } from "./contentAddress";

/** What `attachCopy` asks its player, and reports to it. */
export interface CopyPlayer {
  /** Whether the video is to play. Converting takes too much of a phone's power to do it ahead of time. */
  isWanted: () => boolean;
  onTranscoding: (isTranscoding: boolean) => void;
  /** Called when the copy couldn't play while it was being made. The player must load the stored copy then. */
  onKept: () => void;
}

/**
 * Plays a converted copy of a video that the browser can't decode. The first time, the copy plays while it is
 * being made. If `source` ends before it is complete, nothing of it is stored.
 */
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
