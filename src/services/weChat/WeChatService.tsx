import { HttpString } from "../../api/HttpString";
import type { WeChatPayParameters } from "../../api/orders";
import { segment } from "../../api/request";
import { pages } from "../../kernel/PageStack";
import { MethodChannel } from "../../platform/MethodChannel";
import { UrlOpen } from "../../ui/UrlOpen";
import { WeChatPayDialog } from "./WeChatPayDialog";
import { WeChatShareDialog } from "./WeChatShareDialog";

export interface WeChatCard {
  /** A chat, or the person's Moments. */
  readonly scene: "session" | "timeline";
  readonly title: string;
  readonly description: string;
  readonly thumbnailUrl?: string;
  readonly url: string;
}

/** A browser can't hand anything to WeChat, so the dialogs show what the app would send. */
export const WeChatService = {
  isWeChatInstalled: (): Promise<boolean> =>
    new MethodChannel("nimbo/wechat").invoke("isInstalled"),

  /** Answers whether the person sent it. */
  async shareWebPage(card: WeChatCard): Promise<boolean> {
    return (await pages.openOverlay(<WeChatShareDialog card={card} />)) === true;
  },

  /** Answers whether the person went on to pay; whether they did, the order's status tells. */
  async pay(parameters: WeChatPayParameters): Promise<boolean> {
    const wantsToPay = await pages.openOverlay(<WeChatPayDialog parameters={parameters} />);
    const payPage = `${HttpString.apiRootUrl}/api/pay/${segment(parameters.prepayId)}`;
    return wantsToPay === true && UrlOpen.openUrl(payPage);
  },
};
