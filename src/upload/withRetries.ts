/*
 * Tries the work up to four times, pausing 1, 2 and 4 seconds in between. Errors that aren't
 * temporary, or come after an abort, are thrown at once.
 */
import { pause } from "../kernel/pause";
import { isTemporary } from "./storageReplies";

const PAUSES_MS = [1000, 2000, 4000];

export async function withRetries<T>(
  work: () => Promise<T>,
  signal: AbortSignal,
  [pauseMs, ...later] = PAUSES_MS,
): Promise<T> {
  try {
    return await work();
  } catch (error) {
    if (pauseMs === undefined || signal.aborted || !isTemporary(error)) throw error;
  }
  await pause(pauseMs, signal);
  return withRetries(work, signal, later);
}
