import { S } from "../i18n/S";
import { pages } from "../kernel/PageStack";
import { CustomSnackBar } from "./CustomSnackBar";

const WEB = ["https:", "http:"];
/** Schemes that are neither here nor in `WEB` are refused, since they could run code or start any app. */
const APPS = ["weixin:", "alipays:"];

const WAITING = `<meta name="viewport" content="width=device-width">
  <p style="margin-top: 40vh; text-align: center; font: 16px system-ui; color: #888">正在打开页面…</p>`;

/** A tab that was opened before its address was known. */
let heldTab: Window | null = null;

export const UrlOpen = {
  /** Gives false if the link is invalid or not allowed, or if the browser has blocked the new tab. */
  openUrl(url: string): boolean {
    if (!URL.canParse(url)) return false;
    const target = new URL(url);
    if (WEB.includes(target.protocol)) return openTab(target.href);
    if (!APPS.includes(target.protocol)) return false;
    // This page stays open, since the address belongs to another app.
    window.location.assign(target.href);
    return true;
  },

  /**
   * In Safari, opens a tab for an address that isn't known yet, since Safari opens tabs only right after a
   * tap. Call `releaseTab` if no address comes.
   */
  holdTab(): void {
    if (!navigator.vendor.startsWith("Apple") || heldTab?.closed === false) return;
    heldTab = window.open("", "_blank");
    heldTab?.document.write(WAITING);
  },

  releaseTab(): void {
    heldTab?.close();
    heldTab = null;
  },

  openUrlWithErrorHandling(url: string): void {
    if (!UrlOpen.openUrl(url)) CustomSnackBar.showCenterToast(S.linkOpenFailed(url));
  },

  openServiceAgreement: (): void => void pages.open("/user_agreement"),
  openPrivacyPolicy: (): void => void pages.open("/privacy_policy"),
};

/**
 * Clears `opener`, so that the new tab can't reach this page. With "noopener", `window.open` wouldn't tell
 * whether the tab was blocked.
 */
function openTab(url: string): boolean {
  const tab = heldTab?.closed === false ? heldTab : window.open(url, "_blank");
  if (!tab) return false;
  tab.opener = null;
  if (tab === heldTab) tab.location.replace(url);
  heldTab = null;
  return true;
}
