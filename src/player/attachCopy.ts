import { when } from "mobx";
import type { Scope } from "../kernel/Scope";
import { compatCopies } from "../media/compat/compatCopies";
import { contentAddress } from "./contentAddress";

export interface CopyPlayer {
  /** The video isn't converted until this returns true. */
  isWanted: () => boolean;
  onTranscoding: (isTranscoding: boolean) => void;
  /** Called if playing has failed, but the whole copy is stored: the player can load it from there. */
  onKept: () => void;
}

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
