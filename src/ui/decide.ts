import { getObserverTree } from "mobx";
import { ApiError, isPassing } from "../api/ApiError";
import type { Decision, PaidDecision } from "../kernel/Decision";
import type { Loaded } from "../kernel/Loaded";
import type { RequestKey } from "../kernel/RequestKey";
import { tapGuard } from "../kernel/TapGuard";
import { confirm } from "./confirm";
import { CustomSnackBar } from "./CustomSnackBar";
import type { Question } from "./QuestionDialog";

export async function decide(
  question: Question,
  key: string = crypto.randomUUID(),
): Promise<Decision | undefined> {
  return (await confirm(question)) ? (key as Decision) : undefined;
}

/** For a button whose label says what it does, such as 立即发布. Gives undefined for a hasty second tap. */
export function decideByTap(key: string = crypto.randomUUID()): Decision | undefined {
  return tapGuard.isHasty ? undefined : (key as Decision);
}

export interface Spending {
  readonly price: Loaded<number | undefined>;
  readonly currency?: "积分" | "学识值";
  /** Keeps a repeated request from being paid for twice. */
  readonly key: RequestKey;
}

/**
 * Calls `deed` only if the user had seen the current price before the tap. Gives undefined if `deed` wasn't
 * called.
 */
export async function spend<Result>(
  { price, currency = "积分", key }: Spending,
  deed: (once: PaidDecision) => Promise<Result>,
): Promise<Result | undefined> {
  if (tapGuard.isHasty) return undefined;
  const seen = isSeen(price) ? price.value : undefined;
  return key.use.run(async () => {
    await price.refresh();
    const { value, error } = price;
    if (value === undefined || error !== undefined) return tell("暂时无法获取价格，请稍后再试");
    if (value !== seen) {
      // The button may now show another price. A quick second tap must not agree to it.
      tapGuard.noteChange();
      return tell(`现在需要${value}${currency}，确认请再点一次`);
    }

    try {
      const result = await deed(key.for() as PaidDecision);
      key.renew();
      // A quick second tap must not pay again.
      tapGuard.noteChange();
      return result;
    } catch (failure) {
      if (isAnswer(failure)) key.renew();
      throw failure;
    }
  });
}

/** Whether a view shows the price, and the price hasn't changed right before the tap. */
const isSeen = (price: Spending["price"]) =>
  getObserverTree(price, "value").observers !== undefined && tapGuard.isAnswerTo(price.since);

const isAnswer = (failure: unknown) =>
  failure instanceof ApiError && failure.status !== undefined && !isPassing(failure);

function tell(text: string): undefined {
  CustomSnackBar.showCenterToast(text);
}
