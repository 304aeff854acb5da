import { isNetworkRelatedUploadError } from "./uploadErrors";
import { networkReturns } from "../platform/networkReturns";

/** A line that comes back and breaks so often is for the person to judge. */
const MOST_BREAKS = 5;

/** Goes on when the network is back, however long that takes. */
export async function overBreaks<T>(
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
  signal.throwIfAborted();
  return overBreaks(work, signal, onLost, breaksLeft - 1);
}
