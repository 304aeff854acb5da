import { isPassing } from "./ApiError";

/** Repeats a call if its answer may have been lost. Only for calls that do no harm when repeated. */
export function askTwice<Answer>(ask: () => Promise<Answer>): Promise<Answer> {
  return ask().catch((failure: unknown) => {
    if (!isPassing(failure)) throw failure;
    return ask();
  });
}
