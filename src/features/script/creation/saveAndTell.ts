import type { ScriptWork } from "../../../scripts/ScriptWork";
import { STEP_COUNT } from "../../../scripts/sync/Unfinished";
import { CustomSnackBar } from "../../../ui/CustomSnackBar";

interface Texts {
  readonly saved: string;
  /** Stands before the reason. */
  readonly failed: string;
}

const ONLY_HERE = "删除和角色改动仅保存在本机";

/** Saves, and says how far that got. Gives whether the script is safe, if only on the phone. */
export async function saveAndTell(work: ScriptWork, { saved, failed }: Texts): Promise<boolean> {
  // Also one without changes is sent: another device may have deleted it.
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

/** Says `saved` only where others see the script as it is here. */
export const savedText = (work: ScriptWork, saved: string) =>
  work.isAheadOfServer() ? `${keptText(STEP_COUNT - 1)}\n${ONLY_HERE}` : saved;

const keptText = (stepsDone: number) =>
  stepsDone > 0
    ? `剧本已保存到本地，部分内容已同步到后端（${stepsDone}/${STEP_COUNT}）`
    : "剧本已保存到本地（后端同步失败）";
