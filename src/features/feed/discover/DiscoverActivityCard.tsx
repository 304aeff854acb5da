import { session } from "../../../api/Session";
import type { MessageActivityEntry } from "../../../api/messages";
import { CachedImage } from "../../../media/CachedImage";
import { activityPage } from "../../../services/activityPage";
import { Icon } from "../../../ui/Icon";
import type { Lead } from "../grid/WaterfallGrid";
import styles from "./DiscoverActivityCard.module.css";

/** Two lines each of title and details, and what is around them. */
const TEXT_HEIGHT = { lines: 70, gaps: 18 };

/** The card of a campaign, to stand before all posts. */
export function activityLead(entry: MessageActivityEntry, onClose: () => void): Lead {
  return {
    id: `activity_${entry.id}`,
    heightFor: (width, textScale) =>
      Math.ceil((width * 4) / 3 + TEXT_HEIGHT.lines * textScale + TEXT_HEIGHT.gaps),
    view: <DiscoverActivityCard entry={entry} onClose={onClose} />,
  };
}

interface Props {
  entry: MessageActivityEntry;
  onClose: () => void;
}

function DiscoverActivityCard({ entry, onClose }: Props) {
  const { title, details, url, backgroundImageUrl } = entry;

  function join() {
    if (!session.requireLogin()) return;
    void activityPage.open({ url, title, shareThumbUrl: backgroundImageUrl });
  }

  return (
    <article className={styles.card}>
      <div className={styles.picture}>
        {backgroundImageUrl && <CachedImage url={backgroundImageUrl} fade={false} />}
        <button type="button" className={styles.join} onClick={join}>
          参与活动
        </button>
        <button type="button" className={styles.close} aria-label="关闭" onClick={onClose}>
          <Icon name="close" size={14} />
        </button>
      </div>
      <h2>{title || "活动"}</h2>
      <p>{details || "用你的创作，让更多人看见历史..."}</p>
    </article>
  );
}
