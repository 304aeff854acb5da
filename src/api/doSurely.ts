import { ApiError, isPassing } from "./ApiError";
import { session } from "./Session";

interface Deed<Standing, Result> {
  act(): Promise<Result>;
  /** Asks the server for something that the deed changes. */
  look(): Promise<Standing | undefined>;
  /** Nothing if the deed hasn't counted. */
  resultBetween(before: Standing, after: Standing): Result | undefined;
}

/**
 * A deed may have counted with the answer lost on its way: then it shows in what has changed. What the
 * page knows is too old to tell by, since another device may have done the same meanwhile.
 */
export async function doSurely<Standing, Result>(deed: Deed<Standing, Result>): Promise<Result> {
  const look = () => deed.look().catch(() => undefined);
  const doerId = session.currentUser?.id;
  const before = await look();
  if (session.currentUser?.id !== doerId) throw new ApiError("账号已切换，请重试");
  try {
    return await deed.act();
  } catch (failure) {
    if (!before || !isPassing(failure)) throw failure;
    const after = await look();
    const result = after && deed.resultBetween(before, after);
    if (!result) throw failure;
    return result;
  }
}
