import { isPassing } from "./ApiError";
import { lookAfter } from "./lookAfter";

/** Sets or removes a mark such as a like, and gives its new state. */
export async function markSurely(
  on: boolean,
  send: () => Promise<boolean>,
  look: () => Promise<boolean | undefined>,
): Promise<boolean> {
  try {
    return await send();
  } catch (failure) {
    if (!isPassing(failure)) throw failure;
    if ((await lookAfter(failure, look)) !== on) throw failure;
    return on;
  }
}
