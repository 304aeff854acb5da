/*
 * Lets a person choose a format and saves the script to their device as text, PDF or JSON. Each
 * format is an object that knows its file ending, how to write a script and what to say on
 * success, so exportScript runs the same steps for any of them. Text and PDF share the paragraphs
 * from paragraphsOf, while JSON holds the script's whole map.
 */
import { messageOf } from "../../api/ApiError";
import type { ScriptModel } from "../../api/scripts/ScriptModel";
import { now } from "../../kernel/clock";
import { saveToDevice } from "../../media/saveToDevice";
import { ActionSheet } from "../../ui/ActionSheet";
import { CustomSnackBar } from "../../ui/CustomSnackBar";
import { showLoading } from "../../ui/showLoading";
import { type Paragraph, paragraphsOf } from "./paragraphsOf";

interface Format {
  readonly ending: string;
  /**
   * May return the file at once or later; exportScript awaits it either way.
   */
  readonly write: (script: ScriptModel) => Promise<Blob> | Blob;
  readonly success: (fileName: string) => string;
}

const TEXT: Format = {
  ending: ".txt",
  write: (script) => writeText(paragraphsOf(script)),
  success: () => "剧本已导出为文本文件",
};

const PDF: Format = {
  ending: ".pdf",
  async write(script) {
    // Loaded only when needed, since the PDF library is large.
    const { writePdf } = await import("./writePdf");
    return writePdf(paragraphsOf(script));
  },
  success: () => "剧本已导出为PDF文件",
};

const JSON_FILE: Format = {
  ending: ".json",
  // Works from the map instead of the paragraphs, so it keeps ids and other fields that the
  // readable formats leave out.
  write: (script) => new Blob([JSON.stringify(script.toMap())], { type: "application/json" }),
  success: (fileName) => `剧本已导出为JSON文件：${fileName}`,
};

const CHOICES = [
  { label: "导出为文本", value: TEXT },
  { label: "导出为PDF", value: PDF },
  { label: "导出为JSON", value: JSON_FILE },
];

export async function exportScript(script: ScriptModel | undefined): Promise<void> {
  const format = await ActionSheet.show(CHOICES, "导出剧本");
  // Closing the sheet without a choice ends the export silently.
  if (!format) return;
  // Checked after the choice, so somebody without a script still sees the formats first and then
  // learns why nothing is exported.
  if (!script) return CustomSnackBar.showCenterToast("没有可导出的剧本");

  const fileName = fileNameOf(script.title, format.ending);
  const endLoading = showLoading("正在导出...");
  try {
    // Inside the try, so a failure to load the PDF code or its font is reported like a failure to
    // save.
    const file = await format.write(script);
    // A falsy result means that nothing was saved, so success is not announced.
    if (await saveToDevice(file, fileName))
      CustomSnackBar.showCenterToast(format.success(fileName));
  } catch (failure) {
    CustomSnackBar.showCenterToast(`导出失败：${messageOf(failure)}`);
  } finally {
    // Runs after success and failure alike; otherwise the loading notice would stay.
    endLoading();
  }
}

const LONGEST_TITLE = 60;

/** The time makes the name unique. Characters that some file systems refuse become "_". */
export function fileNameOf(title: string, ending: string): string {
  // Spreading splits the title into code points, so the cut at 60 cannot halve a sign that takes
  // two UTF-16 units.
  const name = [...title.trim().replace(/[\p{Cc}\\/:*?"<>|]|^\.+/gu, "_")]
    .slice(0, LONGEST_TITLE)
    .join("");
  // An empty title gives a name such as "剧本_", the time in digits and the ending.
  return `${name || "剧本"}_${now()}${ending}`;
}

function writeText(paragraphs: readonly Paragraph[]): Blob {
  const lines = paragraphs.map(({ kind, text }, index) => {
    const isHeading = kind === "chapter" || kind === "scene";
    // The extra break puts an empty line before a heading, except at the very start of the file.
    return index > 0 && isHeading ? `\r\n${text}` : text;
  });
  // The byte order mark tells editors that the file is in UTF-8.
  return new Blob(["\uFEFF", lines.join("\r\n"), "\r\n"], { type: "text/plain;charset=utf-8" });
}
