import { copyText } from "../platform/copyText";
import { ActionSheet } from "./ActionSheet";
import { CustomSnackBar } from "./CustomSnackBar";

/** Safari copies only during a tap, so a long press there opens a sheet with a button. */
export async function copyAndTell(text: string, success = "已复制"): Promise<void> {
  let isCopied = await copyText(text);
  if (!isCopied && navigator.clipboard) {
    if (!(await ActionSheet.show([{ label: "复制", value: true }]))) return;
    isCopied = await copyText(text);
  }
  CustomSnackBar.showCenterToast(isCopied ? success : "复制失败");
}
