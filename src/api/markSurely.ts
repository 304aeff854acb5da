import { isPassing, UnclearError } from "./ApiError";

/** Sets a mark, and gives its new state. Where the answer is lost, a look tells whether it has counted. */
export async function markSurely(
  on: boolean,
  send: () => Promise<boolean>,
  look: () => Promise<boolean | undefined>,
): Promise<boolean> {
  try {
    return await send();
  } catch (failure) {
    if (!isPassing(failure)) throw failure;
    const isOn = await look().catch(() => {
      throw new UnclearError();
    });
    if (isOn !== on) throw failure;
    return on;
  }
}
