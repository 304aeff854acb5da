import { productionPage } from "../../../scripts/scriptPages";
import { CustomSnackBar } from "../../../ui/CustomSnackBar";
import type { Studio } from "./ScriptCreationController";
import { missingForProduction } from "./scriptProgress";

/** Pictures and videos are made from what the server has. */
export async function openPostProduction({ work, editor }: Studio): Promise<void> {
  const missing = missingForProduction(work.script);
  if (missing) return CustomSnackBar.showCenterToast(missing);

  editor.finish();
  if (work.state !== "saved") CustomSnackBar.showCenterToast("正在从云端同步最新场景数据...");
  await work.save();
  const { id } = work.script;
  void productionPage.open({ projectId: id, scriptId: id });
}
