import { useState } from "react";
import type { ShotModel } from "../../../api/scripts/ShotModel";
import { useLeaveGuard, usePage } from "../../../kernel/PageContext";
import { pages } from "../../../kernel/PageStack";
import { askToLeave } from "../../../ui/form/askToLeave";
import { TextBox } from "../../../ui/form/TextBox";
import { QuestionDialog } from "../../../ui/QuestionDialog";

/** Returns the text, which may be empty, or undefined if the person cancels. */
export const askForPrompt = (
  shot: ShotModel,
  typed = shot.imagePrompt,
): Promise<string | undefined> => pages.openOverlay(<PromptDialog shot={shot} typed={typed} />);

function PromptDialog({ shot, typed }: { shot: ShotModel; typed: string }) {
  const { shotNumber, shotType } = shot;
  const page = usePage();
  const [prompt, setPrompt] = useState(typed);
  // Compares with the stored prompt, not with `typed`, since the typed words are stored nowhere yet.
  useLeaveGuard(() => prompt === shot.imagePrompt || askToLeave());

  return (
    <QuestionDialog
      title="编辑图片提示词"
      text={`镜头 ${shotNumber}: ${shotType}`}
      confirmLabel="保存"
      dismissible={false}
      answer={prompt}
      onCancel={() => void pages.leave(page)}
    >
      <TextBox
        hint="请输入图片生成提示词..."
        lines={5}
        mostLines={5}
        value={prompt}
        onText={setPrompt}
      />
    </QuestionDialog>
  );
}
