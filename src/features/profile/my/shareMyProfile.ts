import { HttpString } from "../../../api/HttpString";
import { segment } from "../../../api/request";
import { session } from "../../../api/Session";
import { haptics } from "../../../platform/haptics";
import { ownProfile } from "../../../services/ownProfile";
import { ShareBottomSheet } from "../../../services/share/ShareBottomSheet";
import { CustomSnackBar } from "../../../ui/CustomSnackBar";

/** Offers the ways to pass on a link to the signed-in person's page. */
export async function shareMyProfile(): Promise<void> {
  haptics.light();
  const id = session.currentUser?.id;
  if (!id) return CustomSnackBar.showCenterToast("未获取到用户信息，请稍后再试");
  const { name, bio, avatarUrl } = ownProfile.current ?? {};
  await ShareBottomSheet.show({
    title: name || "澜朵",
    description: bio || "快来看看TA的主页～",
    thumbnailUrl: avatarUrl || undefined,
    link: `${HttpString.h5MobileBaseUrl}/#/user/${segment(id)}`,
    shared: { id, type: "person" },
  });
}
