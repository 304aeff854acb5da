import { copyText } from "../platform/copyText";
import { CustomSnackBar } from "./CustomSnackBar";

/** Copies, and says so or that it failed. */
export async function copyAndTell(text: string, success = "已复制"): Promise<void> {
  CustomSnackBar.showCenterToast((await copyText(text)) ? success : "复制失败");
}
