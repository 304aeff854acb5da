import { when } from "mobx";
import { bestEffort } from "../kernel/bestEffort";
import type { Scope } from "../kernel/Scope";
import { compatCopies } from "../media/compat/compatCopies";
import { type Transcoding, transcode } from "../media/compat/transcode";

declare global {
  /** What phones offer that have no `MediaSource`. */
  var ManagedMediaSource: typeof MediaSource | undefined;
}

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
    video.src = addressOf(kept, source);
    return;
  }

  await when(isWanted, { signal: source.signal });
  onTranscoding(true);
  const { parts, ...form } = await transcode(url, source.signal);
  const [played, stored] = parts.tee();
  const keeping = compatCopies.keep(url, form.type, stored);
  bestEffort(keeping);
  try {
    await playParts(video, { ...form, parts: played }, source);
    onTranscoding(false);
  } catch (error) {
    if (!isFull(error)) throw error;
    await keeping;
    if (!source.ended) onKept();
  }
}

async function playParts(
  video: HTMLVideoElement,
  { type, seconds, parts }: Transcoding,
  source: Scope,
): Promise<void> {
  const isManaged = globalThis.ManagedMediaSource !== undefined;
  const media = new (globalThis.ManagedMediaSource ?? MediaSource)();
  if (isManaged) video.disableRemotePlayback = true;
  video.src = addressOf(media, source);
  await next(media, "sourceopen");
  const buffer = media.addSourceBuffer(type);
  media.duration = seconds;
  const player = new WritableStream<BufferSource>({
    async write(part) {
      buffer.appendBuffer(part);
      await next(buffer, "updateend");
    },
    close: () => media.endOfStream(),
  });
  await parts.pipeTo(player, { signal: source.signal });
}

function addressOf(content: Blob | MediaSource, source: Scope): string {
  const address = URL.createObjectURL(content);
  source.add(() => URL.revokeObjectURL(address));
  return address;
}

function next(target: EventTarget, event: string): Promise<unknown> {
  return new Promise((resolve) => target.addEventListener(event, resolve, { once: true }));
}

/** A small phone holds only so much of a video that comes in parts. */
function isFull(error: unknown): boolean {
  return error instanceof DOMException && error.name === "QuotaExceededError";
}
