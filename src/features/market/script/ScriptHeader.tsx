/*
 * Shows a script's cover, title, price, genre and downloads at the top of its page. The tie adds a
 * tag for the person's own and bought scripts; "inCart" and "new" get none, as the buttons below
 * tell them apart.
 */
import type { ScriptMarketItem } from "../../../api/scriptMarket";
import { CachedImage } from "../../../media/CachedImage";
import { formatCount } from "../../../ui/format/formatCount";
import { priceText } from "../../../ui/format/priceText";
import { Icon } from "../../../ui/Icon";
import { Tag } from "../../../ui/Tag";
import { DrawnCover } from "../../../scripts/DrawnCover";
import type { Tie } from "../../../services/market/tieTo";
import styles from "./ScriptHeader.module.css";

/**
 * Used twice: as the size for CachedImage's `shown` and, spread, as its width and height.
 */
const COVER = { width: 120, height: 160 };

interface Props {
  script: ScriptMarketItem;
  tie: Tie;
}

export function ScriptHeader({ script, tie }: Props) {
  // The default covers a missing cover, since url is passed in any case. If no picture can be
  // shown, DrawnCover stands in.
  const { title, coverImage = "", price, genre, downloadCount } = script;
  return (
    <header className={styles.header}>
      <CachedImage
        className={styles.cover}
        url={coverImage}
        shown={COVER}
        {...COVER}
        errorView={<DrawnCover {...script} />}
      />
      <div className={styles.facts}>
        <h1>{title}</h1>
        <p>
          {tie === "own" && <Tag color="#b45309">我的剧本</Tag>}
          {tie === "bought" && <Tag color="#1c7a45">已拥有</Tag>}
          <strong data-free={price === 0}>{priceText(price)}</strong>
        </p>
        {genre && (
          <p>
            <Tag>{genre}</Tag>
          </p>
        )}
        <small>
          <Icon name="download" size={16} />
          {formatCount(downloadCount)}次下载
        </small>
      </div>
    </header>
  );
}
