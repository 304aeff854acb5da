import { session } from "../../../api/Session";
import { haptics } from "../../../platform/haptics";
import { ownProfile } from "../../../services/ownProfile";
import { CustomSnackBar } from "../../../ui/CustomSnackBar";
import { shareProfile } from "../frame/shareProfile";

/** Offers the ways to pass on a link to the signed-in person's page. */
export async function shareMyProfile(): Promise<void> {
  haptics.light();
  const id = session.currentUser?.id;
  if (!id) return CustomSnackBar.showCenterToast("未获取到用户信息，请稍后再试");
  const { name, bio, avatarUrl } = ownProfile.current ?? {};
  await shareProfile({ id, name, bio, avatarUrl });
}
