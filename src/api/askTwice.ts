import { isPassing } from "./ApiError";

/** Only for calls that do no harm when repeated. */
export function askTwice<Answer>(ask: () => Promise<Answer>): Promise<Answer> {
  return ask().catch((failure: unknown) => {
    if (!isPassing(failure)) throw failure;
    return ask();
  });
}
