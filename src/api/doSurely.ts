import { isPassing, NetworkError, UnclearError } from "./ApiError";
import { session } from "./Session";

interface Deed<Standing, Result> {
  /** Told how things stand, unless the server couldn't say. */
  act(before: Standing | undefined): Promise<Result>;
  /** Asks the server for something that the deed changes. */
  look(): Promise<Standing | undefined>;
  /** Nothing if the deed hasn't counted. */
  resultBetween(before: Standing, after: Standing): Result | undefined;
}

/**
 * Does something. If the answer is lost, what the server tells before and after shows whether it has taken
 * effect. What the page knows is too old for that, since another device may have done the same meanwhile.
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
 * Offline, the deed isn't even tried. After any other failure it is, though nobody knows how things stood
 * before.
 */
function unlessOffline(failure: unknown): undefined {
  if (failure instanceof NetworkError) throw failure;
}
