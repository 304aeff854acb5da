import { environment } from "../../api/environment";
import type { WeChatPayParameters } from "../../api/orders";
import { segment } from "../../api/request";
import { pages } from "../../kernel/PageStack";
import { MethodChannel } from "../../platform/MethodChannel";
import { UrlOpen } from "../../ui/UrlOpen";
import type { WeChatCard } from "./WeChatCard";
import { WeChatShareDialog } from "./WeChatShareDialog";

/** A browser can't hand anything to WeChat: a dialog shows what the app would share. */
export const weChat = {
  isWeChatInstalled: (): Promise<boolean> =>
    new MethodChannel("nimbo/wechat").invoke("isInstalled"),

  /** Answers whether the person sent it. */
  async shareWebPage(card: WeChatCard): Promise<boolean> {
    return (await pages.openOverlay(<WeChatShareDialog card={card} />)) === true;
  },

  /** Answers whether the payment opened, in place of WeChat on a page. How it ends, the order's status tells. */
  pay({ prepayId }: WeChatPayParameters): boolean {
    return UrlOpen.openUrl(`${environment.apiRootUrl}/api/pay/${segment(prepayId)}`);
  },
};
