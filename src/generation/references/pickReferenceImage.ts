/*
 * Lets the person pick pictures from the album or camera, after they accept the notice about
 * photos. pickReferenceImage takes a single picture, fits it to the upload limit, and reports
 * problems in a toast instead of throwing.
 */
import { messageOf } from "../../api/ApiError";
import { picker } from "../../platform/picker";
import { ActionSheet } from "../../ui/ActionSheet";
import { CustomSnackBar } from "../../ui/CustomSnackBar";
import albumIcon from "./assets/album.svg";
import cameraIcon from "./assets/camera.svg";
import { showLoading } from "../../ui/showLoading";
import { limitImageSize } from "../../media/limitImageSize";
import { PhotoUsageNoticeDialog } from "./PhotoUsageNoticeDialog";
import { LARGEST_UPLOAD_MB, largestUpload } from "../../upload/uploadLimits";

const FORMATS = ["jpg", "jpeg", "png", "gif", "webp"];
const HEIC = /\.hei[cf]$/i;

export async function pickPicturesForAi({ multiple = false } = {}): Promise<readonly File[]> {
  if (!(await PhotoUsageNoticeDialog.ensureAccepted())) return [];
  // The values are functions, so the album or camera opens only after a choice. Closing the sheet
  // gives an empty list.
  const pick = await ActionSheet.show([
    { label: "从相册选择", icon: albumIcon, value: () => picker.pickImages(multiple) },
    { label: "拍照", icon: cameraIcon, value: picker.takePhoto },
  ]);
  return (await pick?.()) ?? [];
}

export async function pickReferenceImage(): Promise<File | undefined> {
  try {
    const [picked] = await pickPicturesForAi();
    if (!picked) return undefined;
    // HEIC isn't in `FORMATS` but is still processed, and problemWith then judges the resulting
    // file. Other unsupported files skip this step and are refused below.
    const file = isSupported(picked) || HEIC.test(picked.name) ? await fitted(picked) : picked;
    const problem = problemWith(file);
    if (!problem) return file;
    CustomSnackBar.showCenterToast(problem, { icon: "warning" });
  } catch (error) {
    CustomSnackBar.showCenterToast(`图片选择失败: ${messageOf(error)}`, { icon: "warning" });
  }
  return undefined;
}

async function fitted(picked: File): Promise<File> {
  const uncover = showLoading("图片处理中...");
  try {
    return await limitImageSize(picked, { maxBytes: largestUpload("reference") });
  } finally {
    uncover();
  }
}

/**
 * A name without a dot counts as its own ending, so "photo" isn't supported.
 */
const isSupported = ({ name }: File) => FORMATS.includes(name.split(".").at(-1)!.toLowerCase());

/**
 * The size is checked first, so a file with both problems is reported as too large. A file of
 * exactly the limit passes.
 */
export function problemWith(file: File): string | undefined {
  if (file.size > largestUpload("reference"))
    return `文件大小不能超过 ${LARGEST_UPLOAD_MB.reference.toFixed(1)}MB`;
  return isSupported(file) ? undefined : "不支持的文件格式";
}
