/*
 * Plays a video while it is still being transcoded, and stores it at the same time. The stream of
 * parts is split in two: one branch is appended to a media source piece by piece, the other goes
 * to `compatCopies`. If the buffer runs out of space, playing stops, but storing goes on to its
 * end, so that the caller can switch to the stored copy.
 */
import { bestEffort } from "../kernel/bestEffort";
import { isOutOfSpace } from "../kernel/isOutOfSpace";
import type { Scope } from "../kernel/Scope";
import { compatCopies } from "../media/compat/compatCopies";
import { type Transcoding, transcode } from "../media/compat/transcode";
import { contentAddress } from "./contentAddress";

declare global {
  /** Replaces `MediaSource` on iPhones, which lack it. */
  var ManagedMediaSource: typeof MediaSource | undefined;
}

/** Returns false if the browser can't buffer all of the copy. */
export async function playNewCopy(
  video: HTMLVideoElement,
  url: string,
  source: Scope,
): Promise<boolean> {
  const { parts, ...form } = await transcode(url, source.signal);
  const [played, stored] = parts.tee();
  const keeping = compatCopies.keep(url, form.type, stored);
  bestEffort(keeping);
  try {
    await playParts(video, { ...form, parts: played }, source);
    return true;
  } catch (error) {
    if (!isOutOfSpace(error)) throw error;
    // The caller loads the stored copy next, so it has to be complete. If storing fails as well,
    // its error is thrown from here instead of returning false.
    await keeping;
    return false;
  }
}

async function playParts(
  video: HTMLVideoElement,
  { type, seconds, parts }: Transcoding,
  source: Scope,
): Promise<void> {
  const isManaged = globalThis.ManagedMediaSource !== undefined;
  const media = new (globalThis.ManagedMediaSource ?? MediaSource)();
  // Safari doesn't open a managed source while remote playback is possible without another source
  // for it.
  if (isManaged) video.disableRemotePlayback = true;
  video.src = contentAddress(media, source);
  // `addSourceBuffer` and setting `duration` throw until the source is open.
  await next(media, "sourceopen");
  const buffer = media.addSourceBuffer(type);
  media.duration = seconds;
  const player = new WritableStream<BufferSource>({
    async write(part) {
      buffer.appendBuffer(part);
      // A buffer refuses another part while it is updating. Waiting also makes the pipe hold back
      // the next part.
      await next(buffer, "updateend");
    },
    close: () => media.endOfStream(),
  });
  await parts.pipeTo(player, { signal: source.signal });
}

function next(target: EventTarget, event: string): Promise<unknown> {
  return new Promise((resolve) => target.addEventListener(event, resolve, { once: true }));
}
