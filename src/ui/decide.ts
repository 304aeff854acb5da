import { getObserverTree } from "mobx";
import { ApiError, isPassing } from "../api/ApiError";
import type { Decision, PaidDecision } from "../kernel/Decision";
import type { Loaded } from "../kernel/Loaded";
import type { RequestKey } from "../kernel/RequestKey";
import { tapGuard } from "../kernel/TapGuard";
import { confirm } from "./confirm";
import { CustomSnackBar } from "./CustomSnackBar";
import type { Question } from "./QuestionDialog";

/**
 * Asks before something that can't be taken back. The question must name what is lost. Gives undefined if the
 * user declines.
 */
export async function decide(
  question: Question,
  key: string = crypto.randomUUID(),
): Promise<Decision | undefined> {
  return (await confirm(question)) ? (key as Decision) : undefined;
}

/** For a button whose label says what it does, such as 立即发布. Gives undefined for a tap that came too soon. */
export function decideByTap(key: string = crypto.randomUUID()): Decision | undefined {
  return tapGuard.isHasty ? undefined : (key as Decision);
}

export interface Spending {
  /** Undefined until the server has told the price. */
  readonly price: Loaded<number | undefined>;
  readonly currency?: "积分" | "学识值";
  /** Renewed only when the server has answered, so that a repeated request isn't paid for twice. */
  readonly key: RequestKey;
}

/**
 * Spends points, one tap at a time. If the user hasn't seen the current price before the tap, the tap only
 * shows that price.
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
      // The button now shows another price, and the second tap of a double tap doesn't agree to that.
      tapGuard.noteChange();
      return tell(`现在需要${value}${currency}，确认请再点一次`);
    }

    try {
      const result = await deed(key.for() as PaidDecision);
      key.renew();
      // The button may still be there, and the second tap of a double tap mustn't pay again.
      tapGuard.noteChange();
      return result;
    } catch (failure) {
      if (isAnswer(failure)) key.renew();
      throw failure;
    }
  });
}

/** Whether a view shows the price, and has done so early enough before the tap. */
const isSeen = (price: Spending["price"]) =>
  getObserverTree(price, "value").observers !== undefined && tapGuard.isAnswerTo(price.since);

const isAnswer = (failure: unknown) =>
  failure instanceof ApiError && failure.status !== undefined && !isPassing(failure);

function tell(text: string): undefined {
  CustomSnackBar.showCenterToast(text);
}
