/*
 * Runs the given work, and runs it again each time the network was lost and has returned, for up
 * to five breaks. A sixth break, an abort or an error of another kind goes to the caller.
 */
import { isNetworkRelatedUploadError } from "./uploadErrors";
import { networkReturns } from "../platform/networkReturns";

const MOST_BREAKS = 5;

export async function retryOnline<T>(
  work: () => Promise<T>,
  signal: AbortSignal,
  onLost = () => {},
  breaksLeft = MOST_BREAKS,
): Promise<T> {
  try {
    return await work();
  } catch (error) {
    if (signal.aborted || breaksLeft === 0 || !isNetworkRelatedUploadError(error)) throw error;
  }
  onLost();
  await networkReturns(signal);
  // An abort during the wait must not start the work again.
  signal.throwIfAborted();
  return retryOnline(work, signal, onLost, breaksLeft - 1);
}
