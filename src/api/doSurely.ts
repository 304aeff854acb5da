import { isPassing, NetworkError, UnclearError } from "./ApiError";
import { session } from "./Session";

interface Deed<Standing, Result> {
  /** Makes the change. `before` is what `look` gave, or undefined if the server couldn't say. */
  act(before: Standing | undefined): Promise<Result>;
  /** Fetches a state from the server that the change affects. */
  look(): Promise<Standing | undefined>;
  /** The result of the change, or undefined if it hasn't taken effect. */
  resultBetween(before: Standing, after: Standing): Result | undefined;
}

/**
 * Makes a change that can't simply be repeated. If the answer is lost, the server's state before and after
 * shows whether the change took effect. The page's own state is too old for that: another device may have
 * made the same change.
 */
export async function doSurely<Standing, Result>(deed: Deed<Standing, Result>): Promise<Result> {
  const doerId = session.currentUser?.id;
  const before = await deed.look().catch(unlessOffline);
  session.insistOn(doerId, "请重试");
  try {
    return await deed.act(before);
  } catch (failure) {
    if (!before || !isPassing(failure)) throw failure;
    const after = await deed.look().catch(() => undefined);
    if (!after || session.currentUser?.id !== doerId) throw new UnclearError();
    const result = deed.resultBetween(before, after);
    if (!result) throw failure;
    return result;
  }
}

/**
 * Rethrows when offline, so that the change isn't even tried. After any other failure it is tried, with
 * `before` unknown.
 */
function unlessOffline(failure: unknown): undefined {
  if (failure instanceof NetworkError) throw failure;
}
