/*
 * Ties a draft to its page. A page whose draft is gone is removed, and on leaving, the user is
 * asked whether to save the draft or give it up. The guard's result tells whether the page may be
 * left.
 */
import { useEffect } from "react";
import { useLeaveGuard, usePage } from "../../kernel/PageContext";
import { pages } from "../../kernel/PageStack";
import { CustomSnackBar } from "../CustomSnackBar";
import { QuestionDialog } from "../QuestionDialog";
import { showLoading } from "../showLoading";
import type { DraftKeeper } from "./DraftKeeper";

interface Options {
  evenEmpty?: boolean;
}

export function useDraftOffer(draft: DraftKeeper, { evenEmpty = false }: Options = {}): void {
  const page = usePage();
  useEffect(() => {
    if (draft.isGone) pages.remove(page);
  }, [draft, page]);

  useLeaveGuard(async () => {
    // Comes before the question, so that a draft being handed over keeps its page without asking.
    if (draft.isHandingOver) return false;
    if (!draft.isBegun && !evenEmpty) return true;
    const answer = await pages.openOverlay<"save" | "leave">(
      <QuestionDialog
        title="要不要先保存成草稿"
        cancelLabel="不保存"
        confirmLabel="存草稿"
        refusal="leave"
        answer="save"
      />,
    );
    if (!answer) return false;
    // An obstacle stands in the way of saving, not of leaving without a draft.
    if (answer === "save" && draft.obstacle) {
      CustomSnackBar.showCenterToast(draft.obstacle);
      return false;
    }
    const uncover = showLoading(answer === "save" ? "正在保存到草稿箱..." : "请稍候...");
    // Saving and giving up both tell whether the page may be left, so it can stay open after
    // either.
    const mayLeave = await (answer === "save" ? draft.save() : draft.giveUp());
    uncover();
    return mayLeave;
  });
}
