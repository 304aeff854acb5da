import { isNetworkRelatedUploadError } from "./uploadErrors";
import { networkReturns } from "../platform/networkReturns";

/** After more interruptions than this, it is up to the person to try again. */
const MOST_BREAKS = 5;

/** Does the work. Whenever the network is lost, waits for its return and does the work again. */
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
  signal.throwIfAborted();
  return retryOnline(work, signal, onLost, breaksLeft - 1);
}
