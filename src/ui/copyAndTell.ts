import { copyText } from "../platform/copyText";
import { ActionSheet } from "./ActionSheet";
import { CustomSnackBar } from "./CustomSnackBar";

/**
 * Copies a text and tells the user whether that worked. Safari copies only during a tap, which a long press
 * isn't: a sheet with a button then gives it one.
 */
export async function copyAndTell(text: string, success = "已复制"): Promise<void> {
  let isCopied = await copyText(text);
  if (!isCopied && navigator.clipboard) {
    if (!(await ActionSheet.show([{ label: "复制", value: true }]))) return;
    isCopied = await copyText(text);
  }
  CustomSnackBar.showCenterToast(isCopied ? success : "复制失败");
}
