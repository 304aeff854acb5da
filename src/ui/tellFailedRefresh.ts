import { messageOf } from "../api/ApiError";
import type { PagedList } from "../kernel/PagedList";
import { CustomSnackBar } from "./CustomSnackBar";

/** An empty list shows the failure in place of its items. */
export function tellFailedRefresh({
  items,
  state,
  error,
}: Pick<PagedList<unknown>, "items" | "state" | "error">): void {
  if (state === "refreshFailed" && items.length > 0)
    CustomSnackBar.showCenterToast(`加载数据失败：${messageOf(error)}`);
}
