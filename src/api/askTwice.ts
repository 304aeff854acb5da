import { isPassing, OfflineError } from "./ApiError";

/** Only for calls that do no harm when repeated. */
export function askTwice<Answer>(ask: () => Promise<Answer>): Promise<Answer> {
  return ask().catch((failure: unknown) => {
    if (!isPassing(failure) || failure instanceof OfflineError) throw failure;
    return ask().catch((next: unknown) => {
      // The first call may have arrived before the network went.
      throw next instanceof OfflineError ? failure : next;
    });
  });
}
