import { makeAutoObservable, runInAction } from "mobx";
import type { AppUpdateInfo } from "../../api/version";
import { installNewBuild } from "../../platform/installNewBuild";
import { CustomSnackBar } from "../../ui/CustomSnackBar";
import { openPackage } from "./openPackage";

export class UpdateController {
  isInstalling = false;
  private hasTried = false;
  readonly #info: AppUpdateInfo;

  constructor(info: AppUpdateInfo) {
    this.#info = info;
    makeAutoObservable(this);
  }

  /**
   * An update that the makers insist on can be put off, too, once it was tried: if it doesn't work, nobody
   * may be locked out.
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
      runInAction(() => {
        this.isInstalling = false;
        this.hasTried = true;
      });
    }
  }

  /** Gives a text when it didn't work. */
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
