import { messageOf } from "../../api/ApiError";
import type { ScriptModel } from "../../api/scripts/ScriptModel";
import { saveToDevice } from "../../media/saveToDevice";
import { ActionSheet } from "../../ui/ActionSheet";
import { CustomSnackBar } from "../../ui/CustomSnackBar";
import { showLoading } from "../../ui/showLoading";
import { fileNameOf } from "./fileNameOf";
import { readingOf } from "./readingOf";
import { writeText } from "./writeText";

interface Format {
  readonly ending: string;
  readonly write: (script: ScriptModel) => Promise<Blob> | Blob;
  readonly success: (fileName: string) => string;
}

const TEXT: Format = {
  ending: ".txt",
  write: (script) => writeText(readingOf(script)),
  success: () => "剧本已导出为文本文件",
};

const PDF: Format = {
  ending: ".pdf",
  async write(script) {
    // Large, and few ever need it.
    const { writePdf } = await import("./writePdf");
    return writePdf(readingOf(script));
  },
  success: () => "剧本已导出为PDF文件",
};

const JSON_FILE: Format = {
  ending: ".json",
  write: (script) => new Blob([JSON.stringify(script.toMap())], { type: "application/json" }),
  success: (fileName) => `剧本已导出为JSON文件：${fileName}`,
};

const CHOICES = [
  { label: "导出为文本", value: TEXT },
  { label: "导出为PDF", value: PDF },
  { label: "导出为JSON", value: JSON_FILE },
];

/** Asks for a format, and hands the script to the phone as such a file. */
export async function exportScript(script: ScriptModel | undefined): Promise<void> {
  const format = await ActionSheet.show(CHOICES, "导出剧本");
  if (!format) return;
  if (!script) return CustomSnackBar.showCenterToast("没有可导出的剧本");

  const fileName = fileNameOf(script.title, format.ending);
  const endLoading = showLoading("正在导出...");
  try {
    const file = await format.write(script);
    if (await saveToDevice(file, fileName))
      CustomSnackBar.showCenterToast(format.success(fileName));
  } catch (failure) {
    CustomSnackBar.showCenterToast(`导出失败：${messageOf(failure)}`);
  } finally {
    endLoading();
  }
}
