/*
 * Finds out whether the server has a newer build and offers it in the update dialog. `check` is
 * for a person who asked: it runs through `checking`, whose state is readable from outside, and
 * answers with a toast when there is nothing to offer. `checkQuietly` treats a failed request like
 * no update.
 */
import { when } from "mobx";
import { type AppUpdateInfo, fetchUpdateInfo } from "../../api/version";
import { OneAtATime } from "../../kernel/OneAtATime";
import { pages } from "../../kernel/PageStack";
import { packageInfo } from "../../platform/packageInfo";
import { readSetting } from "../../storage/settings";
import { CustomSnackBar } from "../../ui/CustomSnackBar";
import { UpdateDialog } from "./UpdateDialog";

const toast = (text: string) => CustomSnackBar.showCenterToast(text);

const checking = new OneAtATime();

export const appUpdate = {
  get isChecking(): boolean {
    return checking.isBusy;
  },

  async check(): Promise<void> {
    if (!readSetting("privacyAccepted")) return toast("请先阅读并同意隐私政策");
    await checking.run(async () => {
      try {
        const update = await findUpdate();
        // The run lasts until the dialog can open, but not until it is closed, as `offer` doesn't
        // wait for that.
        if (update) await offer(update);
        else toast("当前已是最新版本");
      } catch {
        toast("检查更新失败，请稍后重试");
      }
    });
  },

  async checkQuietly(): Promise<void> {
    if (!readSetting("privacyAccepted")) return;
    const update = await findUpdate().catch(() => undefined);
    if (update) await offer(update);
  },
};

async function findUpdate(): Promise<AppUpdateInfo | undefined> {
  const info = await fetchUpdateInfo();
  // Strictly greater: with build 119 installed, 119 is not offered and 120 is.
  const isNewer = info.hasUpdate && info.versionCode > Number(packageInfo.buildNumber);
  return isNewer ? info : undefined;
}

/** Offers the update once no dialog or sheet is open. */
async function offer(update: AppUpdateInfo): Promise<void> {
  await when(() => pages.top === pages.topPage);
  void pages.openOverlay(<UpdateDialog info={update} />);
}
