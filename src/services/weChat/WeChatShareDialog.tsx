/*
 * Shows the content of a card in a dialog for the person to confirm; it sends nothing itself, and
 * the thumbnail is left out when the card has none.
 */
import { CachedImage } from "../../media/CachedImage";
import { square } from "../../media/ShownSize";
import { QuestionDialog } from "../../ui/QuestionDialog";
import styles from "./WeChatShareDialog.module.css";
import type { WeChatCard } from "./WeChatCard";

/**
 * The keys must cover the values of `scene`, which picks the title: "timeline" gives "分享到朋友圈".
 */
const SCENES = { session: "发送给微信好友", timeline: "分享到朋友圈" };

export function WeChatShareDialog({ card }: { card: WeChatCard }) {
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
