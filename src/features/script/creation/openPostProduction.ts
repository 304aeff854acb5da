import { summaryOf } from "../../../api/scripts/projects";
import { productionPage } from "../../../scripts/scriptPages";
import type { ScriptWork } from "../../../scripts/ScriptWork";
import { CustomSnackBar } from "../../../ui/CustomSnackBar";
import { missingForProduction } from "../missingForProduction";

/**
 * Saves the script first, since the server can only plan shots for scenes that it has. Opens the page even if
 * the save fails.
 */
export async function openPostProduction(work: ScriptWork): Promise<void> {
  const missing = missingForProduction(summaryOf(work.script));
  if (missing) return CustomSnackBar.showCenterToast(missing);

  if (work.state !== "saved") CustomSnackBar.showCenterToast("正在从云端同步最新场景数据...");
  await work.save();
  const { id } = work.script;
  void productionPage.open({ projectId: id, scriptId: id });
}
