import { messageOf } from "../../../api/ApiError";
import { CustomSnackBar } from "../../../ui/CustomSnackBar";
import { ownCopies } from "../../../upload/ownCopies";

/** Gives `put` the path of the picture's copy. If the phone can't store one, only tells the user. */
export async function keepPicture(picture: File, put: (path: string) => void): Promise<void> {
  try {
    put(await ownCopies.keep(picture));
  } catch (error) {
    CustomSnackBar.showCenterToast(`图片选择失败: ${messageOf(error)}`);
  }
}
