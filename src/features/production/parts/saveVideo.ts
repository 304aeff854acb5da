import { messageOf } from "../../../api/ApiError";
import { DownloadUtils } from "../../../media/DownloadUtils";
import { CustomSnackBar } from "../../../ui/CustomSnackBar";

export async function saveVideo(url: string, name = `nimbo_video_${Date.now()}.mp4`) {
  CustomSnackBar.showCenterToast("正在下载视频...");
  try {
    const isSaved = await DownloadUtils.downloadFile(name, url);
    if (isSaved) CustomSnackBar.showCenterToast("视频已保存到相册");
  } catch (error) {
    CustomSnackBar.showCenterToast(`下载失败：${messageOf(error)}`);
  }
}
