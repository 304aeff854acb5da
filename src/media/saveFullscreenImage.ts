/*
 * Offers to save a picture and carries the saving out. A picture for which `ownFile` finds a file
 * is read and handed to `saveToDevice`, while any other is downloaded from its address. Both paths
 * return whether a success toast is due, and an error thrown on either ends in the same failure
 * toast.
 */
import { now } from "../kernel/clock";
import { readLocalFile } from "../platform/readLocalFile";
import { ActionSheet } from "../ui/ActionSheet";
import { CustomSnackBar } from "../ui/CustomSnackBar";
import { PermissionHelper } from "../ui/PermissionHelper";
import { downloadFile } from "./downloadFile";
import { ownFile, type PictureSource } from "./ownFile";
import { saveToDevice } from "./saveToDevice";

/** File extensions to look for in an address whose file name has none. */
const ENDINGS = [".png", ".webp", ".gif", ".jpeg", ".jpg", ".heic"];

export async function showFullscreenImageSaveSheet(onSave: () => void): Promise<void> {
  const choice = await ActionSheet.show([{ label: "保存到相册", value: onSave }]);
  choice?.();
}

export async function saveFullscreenImageToGallery(
  picture: PictureSource,
  fileName?: string,
): Promise<void> {
  if (!(await PermissionHelper.checkStoragePermission())) return;
  try {
    // False isn't a failure: `saveToDevice` returns it when the person knows the result already,
    // so no toast follows.
    if (await save(picture, fileName)) CustomSnackBar.showCenterToast("已保存到相册");
  } catch {
    CustomSnackBar.showCenterToast("保存失败");
  }
}

async function save(picture: PictureSource, fileName?: string): Promise<boolean> {
  const own = ownFile(picture);
  if (!own) {
    const url = String(picture.source).trim();
    return downloadFile(fileName ?? remoteImageName(url), url);
  }
  const file = typeof own === "string" ? await readLocalFile(own) : own;
  if (!file) throw new Error("The picture's file is gone");
  const ownName = file instanceof File ? file.name : "";
  // Needs `||`, since a plain Blob has the empty name here, which `??` would keep.
  return saveToDevice(file, fileName ?? (ownName || freshName(".jpg")));
}

function remoteImageName(url: string): string {
  const last = URL.canParse(url) ? decoded(new URL(url).pathname.split("/").at(-1)!) : "";
  if (last.includes(".")) return last;
  const address = url.toLowerCase();
  return freshName(ENDINGS.find((ending) => address.includes(ending)) ?? ".jpg");
}

function decoded(segment: string): string {
  try {
    // Throws on a stray "%", as in "50%.png". The segment then serves as it is.
    return decodeURIComponent(segment);
  } catch {
    return segment;
  }
}

const freshName = (ending: string) => `nimbo_${now()}${ending}`;
