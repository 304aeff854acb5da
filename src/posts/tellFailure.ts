import { isPassing, messageOf } from "../api/ApiError";
import { CustomSnackBar } from "../ui/CustomSnackBar";

export const TRY_LATER = "操作失败，请稍后重试";

/**
 * Shows a toast with the reason of a failure. Shows `text` instead if the reason isn't in Chinese, or if only
 * the network or the server has trouble.
 */
export function tellFailure(failure: unknown, text: string): void {
  CustomSnackBar.showCenterToast(isPassing(failure) ? text : messageOf(failure, text));
}
