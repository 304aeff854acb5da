/*
 * Measures and clears what the app has stored of pictures and converted videos. `askToClear` leads
 * through a question to `clearWithNotice`, which reports the outcome in a toast; false means that
 * the person declined or that clearing failed.
 */
import { messageOf } from "../api/ApiError";
import { S } from "../i18n/S";
import { confirm } from "../ui/confirm";
import { CustomSnackBar } from "../ui/CustomSnackBar";
import { showLoading } from "../ui/showLoading";
import { compatCopies } from "./compat/compatCopies";
import { postFiles } from "./postFiles";
import { clearImageCache, sizeOfImageCache } from "./imageCache";

const UNITS = [" B", " K", " M", " G"];

export const appCache = {
  /** A text such as "12.30 M". */
  async sizeText(): Promise<string> {
    const [images, copies] = await Promise.all([sizeOfImageCache(), compatCopies.size()]);
    return appCache.formatSize(images + copies);
  },

  formatSize(bytes: number): string {
    let value = bytes;
    let unit = 0;
    // Exactly 1024 stays "1024.00 B", while 1536 becomes "1.50 K". Beyond the last unit the number
    // just grows.
    for (; value > 1024 && unit < UNITS.length - 1; unit++) value /= 1024;
    return value.toFixed(2) + UNITS[unit];
  },

  async askToClear(): Promise<boolean> {
    const agreed = await confirm({ title: S.notice, text: S.clearCacheMessage });
    return agreed && appCache.clearWithNotice();
  },

  async clearWithNotice(): Promise<boolean> {
    const done = showLoading(S.clearingProgress);
    try {
      await appCache.clear();
      CustomSnackBar.showCenterToast(S.clearCompleted);
      return true;
    } catch (error) {
      CustomSnackBar.showCenterToast(messageOf(error));
      return false;
    } finally {
      done();
    }
  },

  async clear(): Promise<void> {
    // The steps run in turn, so an error in one skips the rest and reaches the caller.
    await postFiles.deleteUnused();
    await clearImageCache();
    await compatCopies.clear();
  },
};
