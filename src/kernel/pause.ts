/**
 * Resolves after the given time, or rejects with the signal's reason once it aborts; either way
 * `end` removes both timer and listener.
 */
export function pause(milliseconds: number, signal?: AbortSignal): Promise<void> {
  return new Promise((resolve, reject) => {
    const end = () => {
      clearTimeout(timer);
      signal?.removeEventListener("abort", end);
      if (signal?.aborted) reject(signal.reason);
      else resolve();
    };
    const timer = setTimeout(end, milliseconds);
    signal?.addEventListener("abort", end);
    // A signal that is already aborted fires no further event.
    if (signal?.aborted) end();
  });
}
