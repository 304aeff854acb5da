import { isPassing } from "./storageReplies";

const PAUSES_MS = [1000, 2000, 4000];

/** Tries again after passing trouble, with a pause that grows. A refusal counts at once. */
export async function withPatience<T>(
  work: () => Promise<T>,
  signal: AbortSignal,
  [pause, ...later] = PAUSES_MS,
): Promise<T> {
  try {
    return await work();
  } catch (error) {
    if (pause === undefined || signal.aborted || !isPassing(error)) throw error;
  }
  await wait(pause, signal);
  return withPatience(work, signal, later);
}

function wait(milliseconds: number, signal: AbortSignal): Promise<void> {
  return new Promise((resolve, reject) => {
    const end = () => {
      clearTimeout(timer);
      signal.removeEventListener("abort", end);
      if (signal.aborted) reject(signal.reason);
      else resolve();
    };
    const timer = setTimeout(end, milliseconds);
    signal.addEventListener("abort", end);
  });
}
