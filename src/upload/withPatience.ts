import { pause } from "../kernel/pause";
import { isPassing } from "./storageReplies";

const PAUSES_MS = [1000, 2000, 4000];

/** Retries after temporary failures, with growing pauses. A refusal is thrown at once. */
export async function withPatience<T>(
  work: () => Promise<T>,
  signal: AbortSignal,
  [pauseMs, ...later] = PAUSES_MS,
): Promise<T> {
  try {
    return await work();
  } catch (error) {
    if (pauseMs === undefined || signal.aborted || !isPassing(error)) throw error;
  }
  await pause(pauseMs, signal);
  return withPatience(work, signal, later);
}
