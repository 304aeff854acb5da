import { isPassing } from "./ApiError";

/**
 * Calls once more if the answer may have been lost. `ask` sends the same key each time, or sets something that is
 * the same the second time, and so counts once.
 */
export function askTwice<Answer>(ask: () => Promise<Answer>): Promise<Answer> {
  return ask().catch((failure: unknown) => {
    if (!isPassing(failure)) throw failure;
    return ask();
  });
}
