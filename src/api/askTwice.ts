import { isPassing } from "./ApiError";

/**
 * Repeats a call if its answer may have been lost. `ask` must be safe to repeat: it sends the same `once` key
 * each time, or sets the same value.
 */
export function askTwice<Answer>(ask: () => Promise<Answer>): Promise<Answer> {
  return ask().catch((failure: unknown) => {
    if (!isPassing(failure)) throw failure;
    return ask();
  });
}
