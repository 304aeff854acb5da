import { when } from "mobx";
import type { Scope } from "../kernel/Scope";
import { compatCopies } from "../media/compat/compatCopies";
import { contentAddress } from "./contentAddress";

/** What the copy asks of its player, and tells it. */
export interface CopyPlayer {
  /** Whether the video is to play: making a copy takes too much of a phone to do it ahead of time. */
  isWanted: () => boolean;
  onTranscoding: (isTranscoding: boolean) => void;
  /** The copy is kept now, and to be attached again. */
  onKept: () => void;
}

/**
 * Gives the element a copy of a video that the browser can't decode. The first time it plays while it
 * is still being made; if `source` ends before that, nothing of it stays.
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
