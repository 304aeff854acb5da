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
    /** Tells an installed app that is already open what it was asked to open now. */
    readonly launchQueue?: {
      setConsumer(consumer: (launch: { readonly targetURL?: string }) => void): void;
    };
  }
}

/** Takes in links from wherever they come. The page's own address is the business of the page stack. */
export function startLinks(): void {
  const external = new ExternalLinks();
  services.put(AppLinks, {
    async openAppLink(text) {
      const { topPage } = pages;
      return (await import("./openAppLink")).openAppLink(text, topPage);
    },
    openExternalAppLink: (text) => external.open(text),
    navigateToMainTab,
  });

  GStorage.setting.watch("privacyAccepted", () => external.openWaiting());
  followLaunches(external);
  onNotificationTap((route) => external.open(route));
  void openNativeLaunchLink(external);
  void openWeChatLaunch(external);
}

function followLaunches(external: ExternalLinks): void {
  // The launch that loaded this page is told too, and has come as the page's address already.
  let ownLaunch = performance.getEntriesByType("navigation")[0]?.name;
  window.launchQueue?.setConsumer(({ targetURL }) => {
    if (targetURL && targetURL !== ownLaunch) external.open(targetURL);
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
  external.open(weChatLink(String(payload)) ?? "");
}
