import type { ScriptWork } from "../../../scripts/ScriptWork";
import { CustomSnackBar } from "../../../ui/CustomSnackBar";

interface Texts {
  readonly saved: string;
  /** Stands before the reason. */
  readonly failed: string;
}

/** Saves, and says how far that got. Gives whether the script is safe, if only on the phone. */
export async function saveAndTell(work: ScriptWork, { saved, failed }: Texts): Promise<boolean> {
  if (await work.save()) {
    CustomSnackBar.showCenterToast(saved);
    return true;
  }
  const { problem } = work;
  const isKept = await work.keepOnPhone();
  CustomSnackBar.showCenterToast(
    (isKept ? "剧本已保存到本地（后端同步失败）\n" : failed) + problem,
  );
  return isKept;
}
