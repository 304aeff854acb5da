import { hintsFromUserAgent } from "../platform/deviceHints";
import { CustomSnackBar } from "../ui/CustomSnackBar";
import { openShareSheet } from "../ui/openShareSheet";

/** A browser reads the file while it saves it, and doesn't tell when it has done so. */
const SAVING_MS = 60_000;

/**
 * Hands a file to the phone, for its album or its downloads, and tells whether it is there. If not, its person
 * knows why.
 */
export const saveToDevice = (content: Blob, name: string): Promise<boolean> =>
  saveAllToDevice([new File([content], name, { type: content.type })]);

export async function saveAllToDevice(files: readonly File[]): Promise<boolean> {
  const isApple = hintsFromUserAgent(navigator.userAgent).platform === "iOS";
  // There, only the share sheet leads to the album. It opens once for a tap, so they all go together.
  if (isApple && (await share({ files: [...files] }))) return false;
  files.forEach(startDownload);
  if (isApple) CustomSnackBar.showCenterToast("已交给浏览器下载");
  return !isApple;
}

/** Tells whether the phone has asked what is to become of the files. */
async function share(shared: ShareData): Promise<boolean> {
  if (!navigator.canShare?.(shared)) return false;
  try {
    // The phone doesn't say what was chosen there.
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
