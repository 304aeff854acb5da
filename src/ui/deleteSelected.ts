/*
 * Deletes the items of a selection after the user has confirmed it. The key that `decide` gives
 * goes on to `remove`, and a declined question ends the run before anything is covered or deleted.
 */
import { explain } from "../api/ApiError";
import type { Decision } from "../kernel/Decision";
import type { Selection } from "../kernel/Selection";
import { CustomSnackBar } from "./CustomSnackBar";
import { decide } from "./decide";
import type { Question } from "./QuestionDialog";
import { showLoading } from "./showLoading";

export function deleteSelected<Item extends { readonly id: string }>(
  selection: Selection<Item>,
  questionAbout: (items: readonly Item[]) => Question,
  remove: (items: readonly Item[], once: Decision) => Promise<void>,
): Promise<void> {
  return selection.use(async (items) => {
    const once = await decide(questionAbout(items));
    if (!once) return;
    const uncover = showLoading("正在删除");
    try {
      await remove(items, once);
      // Skipped when `remove` fails, so that this code leaves the selection open for another
      // attempt.
      selection.end();
      CustomSnackBar.showCenterToast("删除成功");
    } catch (failure) {
      CustomSnackBar.showCenterToast(explain("删除失败", failure));
    } finally {
      uncover();
    }
  });
}
