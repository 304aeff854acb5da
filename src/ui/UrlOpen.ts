import { S } from "../i18n/S";
import { pages } from "../kernel/PageStack";
import { CustomSnackBar } from "./CustomSnackBar";

const WEB = ["https:", "http:"];
/** The payment apps. Other schemes are refused, since they could run code or start any app. */
const APPS = ["weixin:", "alipays:"];

const WAITING = `<meta name="viewport" content="width=device-width">
  <p style="margin-top: 40vh; text-align: center; font: 16px system-ui; color: #888">正在打开页面…</p>`;

/** An empty tab, opened before its address was known. */
let heldTab: Window | null = null;

/**
 * Opens links that lead out of the app. They come from messages, posts and campaigns, so they aren't trusted.
 */
export const UrlOpen = {
  /** Tells whether the link is allowed and the browser has opened it. */
  openUrl(url: string): boolean {
    if (!URL.canParse(url)) return false;
    const target = new URL(url);
    if (WEB.includes(target.protocol)) return openTab(target.href);
    if (!APPS.includes(target.protocol)) return false;
    // The phone opens the other app, and this page stays as it is.
    window.location.assign(target.href);
    return true;
  },

  /**
   * Opens an empty tab during a tap, for an address that is known only later, when Safari would open none.
   * The caller must also call `releaseTab`, in case no address comes.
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

/** Opens a tab and cuts its link to this page by hand: with "noopener", a blocked tab couldn't be noticed. */
function openTab(url: string): boolean {
  const tab = heldTab?.closed === false ? heldTab : window.open(url, "_blank");
  if (!tab) return false;
  tab.opener = null;
  if (tab === heldTab) tab.location.replace(url);
  heldTab = null;
  return true;
}
