/*
 * Compares the server's build with the installed one and opens the update dialog if the server's
 * is newer. Neither check sends a request before the privacy policy is accepted. They share
 * `findUpdate` and `offer`, and differ in what they do with a failure and in whether they wait for
 * other dialogs.
 */
import { when } from "mobx";
import { type AppUpdateInfo, fetchUpdateInfo } from "../../api/version";
import { pages } from "../../kernel/PageStack";
import { packageInfo } from "../../platform/packageInfo";
import { readSetting } from "../../storage/settings";
import { CustomSnackBar } from "../../ui/CustomSnackBar";
import { showLoading } from "../../ui/showLoading";
import { UpdateDialog } from "./UpdateDialog";

const toast = (text: string) => CustomSnackBar.showCenterToast(text);

export const UpdateService = {
  /** For a person who asks: every outcome is told. */
  async checkUpdate(): Promise<void> {
    if (!readSetting("privacyAccepted")) return toast("请先阅读并同意隐私政策");
    const hideLoading = showLoading("检查中...");
    try {
      const update = await findUpdate();
      if (update) offer(update);
      else toast("当前已是最新版本");
    } catch {
      toast("检查更新失败，请稍后重试");
    } finally {
      hideLoading();
    }
  },

  /** For a start: only a newer build is worth a word, once no other dialog is there. */
  async checkQuietly(): Promise<void> {
    if (!readSetting("privacyAccepted")) return;
    const update = await findUpdate().catch(() => undefined);
    if (!update) return;
    // `when` resolves at once if the condition already holds, so the wait costs nothing on a free
    // page.
    await when(() => pages.top === pages.topPage);
    offer(update);
  },
};

async function findUpdate(): Promise<AppUpdateInfo | undefined> {
  const info = await fetchUpdateInfo();
  // The installed build number is converted before comparing. If it is no number, the result is
  // NaN and no update is offered.
  const isNewer = info.hasUpdate && info.versionCode > Number(packageInfo.buildNumber);
  return isNewer ? info : undefined;
}

function offer(update: AppUpdateInfo): void {
  void pages.openOverlay(<UpdateDialog info={update} />);
}
