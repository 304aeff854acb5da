/*
 * Saves a video to the device or shows its address for copying, and tells in toasts how it went.
 */
import { messageOf } from "../../../api/ApiError";
import { now } from "../../../kernel/clock";
import { downloadFile } from "../../../media/downloadFile";
import { copyText } from "../../../platform/copyText";
import { confirm } from "../../../ui/confirm";
import { CustomSnackBar } from "../../../ui/CustomSnackBar";

export async function showAddress(url: string): Promise<void> {
  const question = {
    title: "视频地址",
    text: url,
    cancelLabel: "关闭",
    confirmLabel: "复制地址",
  };
  if (!(await confirm(question))) return;
  const isCopied = await copyText(url);
  CustomSnackBar.showCenterToast(isCopied ? "视频地址已复制到剪贴板" : "复制失败，请重试");
}

/**
 * A failure ends in a toast instead of a rejection, so buttons can call this without waiting for
 * it.
 */
export async function saveVideo(url: string, name = `nimbo_video_${now()}.mp4`) {
  CustomSnackBar.showCenterToast("正在下载视频...");
  try {
    // If this gives false, nothing more is said.
    const isSaved = await downloadFile(name, url);
    if (isSaved) CustomSnackBar.showCenterToast("视频已保存到相册");
  } catch (error) {
    CustomSnackBar.showCenterToast(`下载失败：${messageOf(error)}`);
  }
}
