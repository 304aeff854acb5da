import { environment } from "../../api/environment";
import type { WeChatPayParameters } from "../../api/orders";
import { segment } from "../../api/request";
import { pages } from "../../kernel/PageStack";
import { CachedImage } from "../../media/CachedImage";
import { square } from "../../media/ShownSize";
import { MethodChannel } from "../../platform/MethodChannel";
import { QuestionDialog } from "../../ui/QuestionDialog";
import { UrlOpen } from "../../ui/UrlOpen";
import styles from "./weChat.module.css";

export interface WeChatCard {
  /** To a chat ("session"), or to the person's Moments ("timeline"). */
  readonly scene: "session" | "timeline";
  readonly title: string;
  readonly description: string;
  readonly thumbnailUrl?: string;
  readonly url: string;
}

/** Stands in for WeChat: a dialog shows what the app would share. */
export const weChat = {
  isWeChatInstalled: (): Promise<boolean> =>
    new MethodChannel("nimbo/wechat").invoke("isInstalled"),

  /** Tells whether the person has chosen to send the card. */
  async shareWebPage(card: WeChatCard): Promise<boolean> {
    return (await pages.openOverlay(<WeChatShareDialog card={card} />)) === true;
  },

  /**
   * Opens a payment page, in place of WeChat. Returns whether it has opened, not whether the person has paid.
   */
  pay({ prepayId }: WeChatPayParameters): boolean {
    return UrlOpen.openUrl(`${environment.apiRootUrl}/api/pay/${segment(prepayId)}`);
  },
};

const SCENES = { session: "发送给微信好友", timeline: "分享到朋友圈" };

function WeChatShareDialog({ card }: { card: WeChatCard }) {
  const { scene, title, description, thumbnailUrl, url } = card;
  return (
    <QuestionDialog title={SCENES[scene]} confirmLabel="发送" answer>
      <div className={styles.card}>
        <strong>{title}</strong>
        <small>{description}</small>
        {thumbnailUrl && (
          <CachedImage
            className={styles.thumbnail}
            url={thumbnailUrl}
            shown={square(48)}
            width={48}
            height={48}
          />
        )}
        <code>{url}</code>
      </div>
      <small className={styles.note}>浏览器中为模拟发送</small>
    </QuestionDialog>
  );
}
