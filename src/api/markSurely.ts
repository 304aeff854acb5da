import { isPassing } from "./ApiError";

/** Sets a mark, and gives its new state. Where the answer is lost, a look tells whether it has counted. */
export async function markSurely(
  on: boolean,
  send: () => Promise<boolean>,
  look: () => Promise<boolean | undefined>,
): Promise<boolean> {
  try {
    return await send();
  } catch (failure) {
    const hasCounted = isPassing(failure) && (await look().catch(() => undefined)) === on;
    if (!hasCounted) throw failure;
    return on;
  }
}
