import { messageOf } from "../../../api/ApiError";
import { CustomSnackBar } from "../../../ui/CustomSnackBar";
import { ownCopies } from "../../../upload/ownCopies";

/** Copies a picture to the phone's storage, and returns the copy's path. If that fails, shows a message. */
export async function keepPicture(picture: File): Promise<string | undefined> {
  try {
    return await ownCopies.keep(picture);
  } catch (error) {
    CustomSnackBar.showCenterToast(`图片选择失败: ${messageOf(error)}`);
    return undefined;
  }
}
