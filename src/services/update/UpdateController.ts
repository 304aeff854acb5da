/*
 * Carries out the update a person agreed to and keeps the state by which the dialog decides
 * whether it can be closed. With a download link the link is opened; without one `installNewBuild`
 * runs and the page reloads. `install` turns failures into text, which `startUpdate` shows before
 * it records the attempt.
 */
import { makeAutoObservable, runInAction } from "mobx";
import type { AppUpdateInfo } from "../../api/version";
import { installNewBuild } from "../../platform/installNewBuild";
import { CustomSnackBar } from "../../ui/CustomSnackBar";
import { UrlOpen } from "../../ui/UrlOpen";

export class UpdateController {
  isInstalling = false;
  private hasTried = false;
  readonly #info: AppUpdateInfo;

  constructor(info: AppUpdateInfo) {
    this.#info = info;
    makeAutoObservable(this);
  }

  /**
   * Whether the person may close the dialog. After one attempt even a forced update can be refused, in case
   * it always fails.
   */
  get mayBeRefused(): boolean {
    return !this.isInstalling && (!this.#info.forceUpdate || this.hasTried);
  }

  async startUpdate(): Promise<void> {
    this.isInstalling = true;
    try {
      const problem = await this.install();
      if (problem) CustomSnackBar.showCenterToast(problem);
    } finally {
      // After an `await` the code is no longer inside the MobX action. One shared action also
      // keeps observers from seeing only one of the two flags changed.
      runInAction(() => {
        this.isInstalling = false;
        this.hasTried = true;
      });
    }
  }

  /** Returns a message for the person if the update fails. */
  private async install(): Promise<string | undefined> {
    const { downloadUrl } = this.#info;
    if (downloadUrl) return openPackage(downloadUrl) ? undefined : "无法打开下载链接";
    try {
      if (!(await installNewBuild())) return "新版本正在发布，请稍后再试";
      window.location.reload();
    } catch {
      return "下载失败，请检查网络后重试";
    }
    return undefined;
  }
}

const STORES = ["market:", "appmarket:", "itms-apps:"];

export function openPackage(url: string): boolean {
  const scheme = URL.canParse(url) ? new URL(url).protocol : "";
  if (scheme === "https:") return UrlOpen.openUrl(url);
  if (!STORES.includes(scheme)) return false;
  window.location.assign(url);
  return true;
}
