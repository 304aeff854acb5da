/*
 * Draws a strip of up to five scripts as cards for the market page. The strip passes each card its
 * script and a click handler bound to that script, so a card needs no id to report back. It holds
 * no state.
 */
import type { ScriptMarketItem } from "../../api/scriptMarket";
import { CachedImage } from "../../media/CachedImage";
import { DrawnCover } from "../../scripts/DrawnCover";
import { priceText } from "../../ui/format/priceText";
import { Icon } from "../../ui/Icon";
import styles from "./FeaturedScripts.module.css";
import { formatCount } from "../../ui/format/formatCount";

/**
 * The strip takes the first scripts in the order given: of 12 it shows 5, of 3 all 3.
 */
const MOST = 5;

const COVER = { width: 120, height: 160 };

interface Props {
  scripts: readonly ScriptMarketItem[];
  onOpen: (script: ScriptMarketItem) => void;
}

/** Only shown on wide screens. */
export function FeaturedScripts({ scripts, onOpen }: Props) {
  // Without this, an empty list would still leave an empty strip element in the layout.
  if (scripts.length === 0) return null;
  return (
    <div className={styles.strip}>
      {scripts.slice(0, MOST).map((script) => (
        <FeaturedCard key={script.id} script={script} onOpen={() => onOpen(script)} />
      ))}
    </div>
  );
}

function FeaturedCard({ script, onOpen }: { script: ScriptMarketItem; onOpen: () => void }) {
  // The picture is drawn twice, as ground and as cover. If it fails, only the cover falls back to
  // DrawnCover, while the ground becomes an empty span.
  const { title, coverImage = "", price, downloadCount } = script;
  return (
    <button type="button" className={styles.card} onClick={onOpen}>
      <CachedImage
        className={styles.ground}
        url={coverImage}
        shown={COVER}
        loading="lazy"
        errorView={<span />}
      />
      <CachedImage
        className={styles.cover}
        url={coverImage}
        shown={COVER}
        {...COVER}
        loading="lazy"
        errorView={<DrawnCover {...script} />}
      />
      <span className={styles.words}>
        <em>{priceText(price)}</em>
        <strong>{title}</strong>
        <small>精选剧本</small>
      </span>
      <span className={styles.count} aria-label={`${downloadCount}次下载`}>
        <Icon name="download" size={14} />
        {formatCount(downloadCount)}
      </span>
    </button>
  );
}
