import { isPassing, UnclearError } from "./ApiError";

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
    const isOn = await look().catch(() => {
      throw new UnclearError();
    });
    if (isOn !== on) throw failure;
    return on;
  }
}
