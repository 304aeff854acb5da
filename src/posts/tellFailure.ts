import { isPassing, messageOf } from "../api/ApiError";
import { CustomSnackBar } from "../ui/CustomSnackBar";

export const TRY_LATER = "操作失败，请稍后重试";

/** Says in the page's words what has failed. A refusal gives its own reason: trying again wouldn't help. */
export function tellFailure(failure: unknown, text: string): void {
  CustomSnackBar.showCenterToast(isPassing(failure) ? text : messageOf(failure, text));
}
