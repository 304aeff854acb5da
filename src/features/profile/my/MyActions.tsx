/*
 * Provides the toolbar buttons of the own profile: feedback, sharing and settings. The guest page
 * shows them too, so sharing checks the login first.
 */
import { session } from "../../../api/Session";
import { pages } from "../../../kernel/PageStack";
import { haptics } from "../../../platform/haptics";
import { appUser } from "../../../services/appUser";
import { ownProfile } from "../../../services/ownProfile";
import { CustomSnackBar } from "../../../ui/CustomSnackBar";
import { shareProfile } from "../frame/shareProfile";
import { ToolbarButton } from "../frame/ToolbarButton";

export const MyActions = () => (
  <>
    <ToolbarButton icon="support" label="客服与反馈" onTap={() => void pages.open("/feedback")} />
    <ToolbarButton icon="share" label="分享主页" onTap={() => void shareMyProfile()} />
    <ToolbarButton icon="settings" label="设置" onTap={() => void pages.open("/setting")} />
  </>
);

async function shareMyProfile(): Promise<void> {
  haptics.light();
  if (!session.requireLogin()) return;
  // If no profile is loaded, the id comes from `appUser` and the other fields stay undefined;
  // `shareProfile` has substitutes for them. Without an id there is nothing to link to.
  const { id = appUser.id, name, bio, avatarUrl } = ownProfile.current ?? {};
  if (!id) return CustomSnackBar.showCenterToast("未获取到用户信息，请稍后再试");
  await shareProfile({ id, name, bio, avatarUrl });
}
