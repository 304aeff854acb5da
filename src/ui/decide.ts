import { getObserverTree } from "mobx";
import { ApiError, isPassing } from "../api/ApiError";
import type { Decision, PaidDecision } from "../kernel/Decision";
import type { Loaded } from "../kernel/Loaded";
import type { RequestKey } from "../kernel/RequestKey";
import { tapGuard } from "../kernel/TapGuard";
import { confirm } from "./confirm";
import { CustomSnackBar } from "./CustomSnackBar";
import type { Question } from "./QuestionDialog";

/** Asks before what can't be taken back; the question names what goes. Gives nothing to whoever declines. */
export async function decide(
  question: Question,
  key: string = crypto.randomUUID(),
): Promise<Decision | undefined> {
  return (await confirm(question)) ? (key as Decision) : undefined;
}

/** For a button that says itself what it does, such as 立即发布. Gives nothing for a tap that nobody can have meant. */
export function decideByTap(key: string = crypto.randomUUID()): Decision | undefined {
  return tapGuard.isHasty ? undefined : (key as Decision);
}

export interface Spending {
  /** None until the server has told. */
  readonly price: Loaded<number | undefined>;
  readonly currency?: "积分" | "学识值";
  /** Stays the same until an answer has come, so that nobody pays twice, whatever they change meanwhile. */
  readonly key: RequestKey;
}

/**
 * Spends points on something, one tap at a time. Whoever taps before they have seen the present price is
 * shown it first, and pays nothing yet.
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
      // The button asks for something else now: the second tap of a double one isn't meant for that.
      tapGuard.noteChange();
      return tell(`现在需要${value}${currency}，确认请再点一次`);
    }

    try {
      const result = await deed(key.for() as PaidDecision);
      key.renew();
      // Its button may still be there: the second tap of a double one isn't meant to pay again.
      tapGuard.noteChange();
      return result;
    } catch (failure) {
      if (isAnswer(failure)) key.renew();
      throw failure;
    }
  });
}

/** Whether the page shows the price, and did so early enough before the tap. */
const isSeen = (price: Spending["price"]) =>
  getObserverTree(price, "value").observers !== undefined && tapGuard.isAnswerTo(price.since);

const isAnswer = (failure: unknown) =>
  failure instanceof ApiError && failure.status !== undefined && !isPassing(failure);

function tell(text: string): undefined {
  CustomSnackBar.showCenterToast(text);
}
