import { S } from "../i18n/S";
import { pages } from "../kernel/PageStack";
import { CustomSnackBar } from "./CustomSnackBar";

const WEB = ["https:", "http:"];
/** The apps that take payments. Any other scheme could run code, or start an app that nobody asked for. */
const APPS = ["weixin:", "alipays:"];

const WAITING = `<meta name="viewport" content="width=device-width">
  <p style="margin-top: 40vh; text-align: center; font: 16px system-ui; color: #888">正在打开页面…</p>`;

/** A tab that was opened before its address was known. */
let heldTab: Window | null = null;

/** Leads out of the app. Links come from messages, posts and campaigns, so they are not to be trusted. */
export const UrlOpen = {
  /** Answers whether the link was one to open, and the browser let it. */
  openUrl(url: string): boolean {
    if (!URL.canParse(url)) return false;
    const target = new URL(url);
    if (WEB.includes(target.protocol)) return openTab(target.href);
    if (!APPS.includes(target.protocol)) return false;
    // The phone hands it to the other app, and this page stays.
    window.location.assign(target.href);
    return true;
  },

  /**
   * To be called within a tap for an address that comes later: in Safari a tap lasts only for a moment, and
   * nothing opens after it. Whoever asked for it releases the tab, in case no address has come.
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

/** With "noopener" the browser wouldn't say whether it blocked the tab, so the tie is cut by hand. */
function openTab(url: string): boolean {
  const tab = heldTab?.closed === false ? heldTab : window.open(url, "_blank");
  if (!tab) return false;
  tab.opener = null;
  if (tab === heldTab) tab.location.replace(url);
  heldTab = null;
  return true;
}
