import { useLeaveGuard } from "../../kernel/PageContext";
import { pages } from "../../kernel/PageStack";
import { QuestionDialog } from "../../ui/QuestionDialog";
import { showLoading } from "../../ui/showLoading";

interface Writing {
  /** Leaving then needs no question. */
  readonly isEmpty?: boolean;
  /** Nobody may leave meanwhile. */
  readonly isPublishing: boolean;
  /** Tells whether the draft is there; if not, it has said why. */
  saveDraft(): Promise<boolean>;
  /** Told when the person wants no draft. */
  giveUp?(): void;
}

/** Whoever leaves what they have written is offered to keep it. */
export function useDraftOffer(writing: Writing): void {
  useLeaveGuard(async () => {
    if (writing.isPublishing) return false;
    if (writing.isEmpty) return true;
    const answer = await pages.openOverlay<"save" | "leave">(
      <QuestionDialog
        title="要不要先保存成草稿"
        cancelLabel="返回"
        confirmLabel="存草稿"
        refusal="leave"
        answer="save"
      />,
    );
    if (answer === "leave") writing.giveUp?.();
    if (answer !== "save") return answer === "leave";
    const uncover = showLoading("正在保存到草稿箱...");
    const isSaved = await writing.saveDraft();
    uncover();
    return isSaved;
  });
}
