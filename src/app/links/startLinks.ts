/*
 * Connects the sources of links with the code that opens them: the app's own pages, launches by
 * the browser, notifications, the native side and WeChat. Those from outside share one
 * ExternalLinks, so a link that arrives in two ways at nearly the same time opens once.
 */
import { pages } from "../../kernel/PageStack";
import { services } from "../../kernel/ServiceLocator";
import { MethodChannel } from "../../platform/MethodChannel";
import { onNotificationTap } from "../../platform/notifications";
import { AppLinks } from "../../services/AppLinks";
import { GStorage } from "../../storage/GStorage";
import { ExternalLinks } from "./ExternalLinks";
import { navigateToMainTab } from "./navigateToMainTab";
import { weChatLink } from "./weChatLink";

declare global {
  interface Window {
    readonly launchQueue?: {
      setConsumer(consumer: (launch: { readonly targetURL?: string }) => void): void;
    };
  }
}

export function startLinks(): void {
  const external = new ExternalLinks();
  services.put(AppLinks, {
    async openAppLink(text) {
      // The page is noted before the import, which can take a while, so that openAppLink notices
      // if the user has left it.
      const { topPage } = pages;
      return (await import("./openAppLink")).openAppLink(text, topPage);
    },
    openExternalAppLink: (text) => external.open(text),
    navigateToMainTab,
  });

  // A link that came before consent is held back, and this opens it once the setting is true.
  GStorage.setting.watch("privacyAccepted", () => external.openWaiting());
  followLaunches(external);
  onNotificationTap((route) => external.open(route));
  void openNativeLaunchLink(external);
  void openWeChatLaunch(external);
}

function followLaunches(external: ExternalLinks): void {
  // The queue also has the link that started the app. The page stack has already opened that one.
  let ownLaunch = performance.getEntriesByType("navigation")[0]?.name;
  window.launchQueue?.setConsumer(({ targetURL }) => {
    if (targetURL && targetURL !== ownLaunch) external.open(targetURL);
    // Only the first launch is compared, so the same link opens if it arrives again later.
    ownLaunch = undefined;
  });
}

async function openNativeLaunchLink(external: ExternalLinks): Promise<void> {
  const channel = new MethodChannel("nimbo/deep_link_bridge");
  const link = await channel.invoke<string | null>("consumeLaunchIntentLink").catch(() => null);
  if (link) external.open(link);
}

async function openWeChatLaunch(external: ExternalLinks): Promise<void> {
  const payload = await new MethodChannel("nimbo/wechat").invoke("consumeLaunchPayload");
  // An empty text has no effect in open.
  external.open(weChatLink(String(payload)) ?? "");
}
