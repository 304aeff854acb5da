import { hintsFromUserAgent } from "../platform/deviceHints";
import { CustomSnackBar } from "../ui/CustomSnackBar";
import { openShareSheet } from "../ui/openShareSheet";

/** Keeps the file's address valid this long, since browsers don't tell when they have saved the file. */
const SAVING_MS = 60_000;

/** Returns true if the caller should report success, and false if the person knows the result already. */
export const saveToDevice = (content: Blob, name: string): Promise<boolean> =>
  saveAllToDevice([new File([content], name, { type: content.type })]);

export async function saveAllToDevice(files: readonly File[]): Promise<boolean> {
  const isApple = hintsFromUserAgent(navigator.userAgent).platform === "iOS";
  // On iOS, the share sheet can save to the album, but a download can't. A tap opens the sheet only once, so
  // it gets all files.
  if (isApple && (await share({ files: [...files] }))) return false;
  files.forEach(startDownload);
  if (isApple) CustomSnackBar.showCenterToast("已交给浏览器下载");
  return !isApple;
}

/** Returns true even if the person cancels. */
async function share(shared: ShareData): Promise<boolean> {
  if (!navigator.canShare?.(shared)) return false;
  try {
    // iOS doesn't tell whether the person has saved or shared the files.
    if (await openShareSheet(shared, READY)) CustomSnackBar.showCenterToast("已保存或分享");
    return true;
  } catch {
    return false;
  }
}

const READY = {
  title: "已下载完成",
  text: "请在接下来的菜单中选择“存储”",
  confirmLabel: "保存",
};

function startDownload(file: File): void {
  const link = document.createElement("a");
  link.href = URL.createObjectURL(file);
  link.download = file.name;
  link.click();
  setTimeout(() => URL.revokeObjectURL(link.href), SAVING_MS);
}
