/*
 * Carries out the two offers of the download guide, entering the app and installing it, and holds
 * the state that the page shows meanwhile. Both run through attempt, which turns away a second
 * call while one is at work, clears the former messages, and changes a rejection into the given
 * failure text. The small setters exist because changes after an await need a MobX action of their
 * own.
 */
import { makeAutoObservable } from "mobx";
import { HOME_TAB } from "../../services/homePage";
import { segment } from "../../api/request";
import { services } from "../../kernel/ServiceLocator";
import { askToInstall, type InstallAnswer } from "../../platform/installPrompt";
import { isInstalled } from "../../platform/isInstalled";
import { AppLinks } from "../../services/AppLinks";
import { readSetting } from "../../storage/settings";
import { askForConsent } from "../../ui/PrivacyAgreementDialog";

/**
 * The empty text for dismissed means that someone who turns the offer down sees no message.
 */
const WORDS: Readonly<Record<InstallAnswer, string>> = {
  accepted: "浏览器正在安装澜朵，完成后可从主屏幕打开",
  dismissed: "",
  unavailable: "请打开浏览器菜单，选择“添加到主屏幕”或“安装应用”",
};

export class DownloadGuideController {
  isBusy = false;
  notice = "";
  error = "";

  constructor(readonly postId: string) {
    makeAutoObservable(this);
  }

  openApp(): Promise<void> {
    return this.attempt("无法打开应用，请下载安装", async () => {
      // The dialog appears only if consent isn't stored yet. A refusal ends the attempt without an
      // error.
      const isAgreed = readSetting("privacyAccepted") || (await askForConsent());
      if (isAgreed) enterApp(this.postId);
    });
  }

  install(): Promise<void> {
    return this.attempt("下载失败，请稍后重试", async () => {
      // The browser's offer is asked for only when the app isn't installed yet.
      this.tell(isInstalled() ? "澜朵已在这台设备上" : WORDS[await askToInstall()]);
    });
  }

  private async attempt(failure: string, deed: () => Promise<void>): Promise<void> {
    if (this.isBusy) return;
    this.isBusy = true;
    this.notice = "";
    this.error = "";
    // Catching the rejection here lets rest run after a failure too; otherwise the buttons would
    // stay disabled.
    await deed().catch(() => this.fail(failure));
    this.rest();
  }

  private tell(notice: string): void {
    this.notice = notice;
  }

  private fail(error: string): void {
    this.error = error;
  }

  private rest(): void {
    this.isBusy = false;
  }
}

function enterApp(postId: string): void {
  const links = services.find(AppLinks);
  // An empty postId stands for the app alone and leads to the home tab.
  if (postId) links.openExternalAppLink(`nimbo://post/${segment(postId)}`);
  else links.navigateToMainTab(HOME_TAB);
}
