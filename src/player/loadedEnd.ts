/** The position in seconds up to which the video can play on without loading more. */
export function loadedEnd({ buffered, currentTime }: HTMLVideoElement): number {
  for (let part = 0; part < buffered.length; part++)
    if (buffered.start(part) <= currentTime && currentTime <= buffered.end(part))
      return buffered.end(part);
  return currentTime;
}
