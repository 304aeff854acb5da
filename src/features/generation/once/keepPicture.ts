import { messageOf } from "../../../api/ApiError";
import { CustomSnackBar } from "../../../ui/CustomSnackBar";
import { ownCopies } from "../../../upload/ownCopies";

export async function keepPicture(picture: File): Promise<string | undefined> {
  try {
    return await ownCopies.keep(picture);
  } catch (error) {
    CustomSnackBar.showCenterToast(`图片选择失败: ${messageOf(error)}`);
    return undefined;
  }
}
