import type { ScriptWork } from "../../../scripts/ScriptWork";
import { STEP_COUNT } from "../../../scripts/sync/Unfinished";
import { CustomSnackBar } from "../../../ui/CustomSnackBar";

interface Texts {
  readonly saved: string;
  /** Shown before the reason if neither the server nor the phone could store the script. */
  readonly failed: string;
}

const ONLY_HERE = "删除和角色改动仅保存在本机";

/** Returns whether the server or at least the phone has the script. */
export async function saveAndTell(work: ScriptWork, { saved, failed }: Texts): Promise<boolean> {
  // Makes the script count as changed, so that it is sent in any case.
  work.change((script) => script.copyWith({}));
  if (await work.save()) {
    CustomSnackBar.showCenterToast(savedText(work, saved));
    return true;
  }
  const { problem, stepsDone } = work;
  const isKept = await work.keepOnPhone();
  CustomSnackBar.showCenterToast((isKept ? `${keptText(stepsDone)}\n` : failed) + problem);
  return isKept;
}

/** Returns `saved`, unless the server still has a removed part or lacks the latest version of a character. */
export const savedText = (work: ScriptWork, saved: string) =>
  work.isAheadOfServer() ? `${keptText(STEP_COUNT - 1)}\n${ONLY_HERE}` : saved;

const keptText = (stepsDone: number) =>
  stepsDone > 0
    ? `剧本已保存到本地，部分内容已同步到后端（${stepsDone}/${STEP_COUNT}）`
    : "剧本已保存到本地（后端同步失败）";
