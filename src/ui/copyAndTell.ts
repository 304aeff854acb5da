import { copyText } from "../platform/copyText";
import { ActionSheet } from "./ActionSheet";
import { CustomSnackBar } from "./CustomSnackBar";

/**
 * Copies, and says so or that it failed. Safari copies only within a tap, which a finger that still rests is
 * not: then a button gives it one.
 */
export async function copyAndTell(text: string, success = "已复制"): Promise<void> {
  let isCopied = await copyText(text);
  if (!isCopied && navigator.clipboard) {
    if (!(await ActionSheet.show([{ label: "复制", value: true }]))) return;
    isCopied = await copyText(text);
  }
  CustomSnackBar.showCenterToast(isCopied ? success : "复制失败");
}
