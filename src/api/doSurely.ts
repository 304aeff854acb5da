import { isPassing, NetworkError, OutcomeError } from "./ApiError";
import { lookAfter } from "./lookAfter";
import { session } from "./Session";

interface Deed<Standing, Result> {
  /** `before` is what `look` gave, or undefined if that failed. */
  act(before: Standing | undefined): Promise<Result>;
  /** Fetches from the server what the change affects, such as the person's profile. */
  look(): Promise<Standing | undefined>;
  /** The result of the change, or undefined if it hasn't taken effect. */
  resultBetween(before: Standing, after: Standing): Result | undefined;
}

/** Can find out whether a change took effect although its answer was lost. */
export async function doSurely<Standing, Result>(deed: Deed<Standing, Result>): Promise<Result> {
  const doerId = session.currentUser?.id;
  const before = await deed.look().catch(unlessOffline);
  session.insistOn(doerId, "请重试");
  try {
    return await deed.act(before);
  } catch (failure) {
    if (!before || !isPassing(failure)) throw failure;
    const after = await lookAfter(failure, deed.look);
    if (!after || session.currentUser?.id !== doerId) throw new OutcomeError();
    const result = deed.resultBetween(before, after);
    if (!result) throw failure;
    return result;
  }
}

function unlessOffline(failure: unknown): undefined {
  if (failure instanceof NetworkError) throw failure;
}
