import { getObserverTree } from "mobx";
import { ApiError, isPassing, NetworkError, NOT_SENT, OfflineError } from "../api/ApiError";
import type { PaidDecision } from "../kernel/Decision";
import type { Loaded } from "../kernel/Loaded";
import type { RequestKey } from "../kernel/RequestKey";
import { tapGuard } from "../kernel/TapGuard";
import { CustomSnackBar } from "./CustomSnackBar";

export interface Spending {
  readonly price: Loaded<number | undefined>;
  readonly currency?: "积分" | "学识值";
  /** Keeps a repeated request from being paid for twice, so it must outlast a reload: see `LastingKey`. */
  readonly key: Pick<RequestKey, "use" | "for" | "renew">;
  /** Anything that takes long, such as an upload. The price may change meanwhile. */
  readonly prepare?: () => Promise<void>;
}

/**
 * Calls `deed` only if the user had seen the current price before the tap. Gives undefined if `deed` wasn't
 * called.
 */
export async function spend<Result>(
  { price, currency = "积分", key, prepare }: Spending,
  deed: (once: PaidDecision) => Promise<Result>,
): Promise<Result | undefined> {
  if (tapGuard.isHasty) return undefined;
  const seen = isShown(price) && tapGuard.isAnswerTo(price.since) ? price.value : undefined;
  const tell = (text: string) => {
    // On another page nobody could tap again.
    if (isShown(price)) CustomSnackBar.showCenterToast(text);
    return undefined;
  };

  return key.use.run(async () => {
    await prepare?.();
    await price.refresh();
    const { value, error } = price;
    if (value === undefined || error !== undefined) return tell(priceProblem(error));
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

function priceProblem(error: unknown): string {
  if (error instanceof OfflineError) return NOT_SENT;
  return error instanceof NetworkError ? error.message : "暂时无法获取价格，请稍后再试";
}

const isShown = (price: Spending["price"]) =>
  getObserverTree(price, "value").observers !== undefined;

const isAnswer = (failure: unknown) =>
  failure instanceof ApiError && failure.status !== undefined && !isPassing(failure);
