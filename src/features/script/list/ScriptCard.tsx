/*
 * Draws one script of the list as a card with cover, title, status, counts and a footer. It keeps
 * no state and loads nothing itself: all it shows comes from the listed script, and its buttons
 * only call back to the list.
 */
import { PlainImage } from "../../../media/PlainImage";
import { DrawnCover } from "../../../scripts/DrawnCover";
import type { ListedScript } from "../../../scripts/listScripts";
import { formatDateTime } from "../../../ui/format/formatDateTime";
import { scriptStatusText } from "../../../ui/format/scriptStatusText";
import { Icon } from "../../../ui/Icon";
import { Tag } from "../../../ui/Tag";
import styles from "./ScriptCard.module.css";

/**
 * Keyed by the shown status text rather than the raw status, so these keys must match what
 * scriptStatusText returns. Any other text gets the quiet colour.
 */
const COLOURS: Partial<Record<string, string>> = {
  进行中: "var(--accent-text)",
  已完成: "#1f7a3d",
  草稿: "#a85b00",
  已发布: "#2464c8",
};

interface Props {
  script: ListedScript;
  onOpen: () => void;
  onEdit: () => void;
  /**
   * Takes the id of the offer on the market, which is not the id of the script.
   */
  onOpenOffer: (marketScriptId: string) => void;
}

export function ScriptCard({ script, onOpen, onEdit, onOpenOffer }: Props) {
  // Held in a constant, so that the check in the footer still counts inside the click handler,
  // where TypeScript would forget it for a property.
  const { marketScriptId } = script;
  const title = script.title || "未命名剧本";
  const status = scriptStatusText(script.status);
  // The units also serve as React keys below, so they must differ from one another. If the script
  // is uncounted, a dash replaces all three numbers, since a zero would look like a real count.
  const counts = [
    [script.episodeCount, "集"],
    [script.characterCount, "角色"],
    [script.sceneCount, "场景"],
  ] as const;

  // In the footer, the note about unsaved changes can stand beside the offer. The date, cut to the
  // first ten characters of the formatted time, appears only if there is neither.
  return (
    <article className={styles.card}>
      <Cover script={script} title={title} />
      <div className={styles.body}>
        <header>
          <h2>
            <button type="button" onClick={onOpen}>
              {title}
            </button>
          </h2>
          <Tag color={COLOURS[status] ?? "var(--text-quiet)"}>{status}</Tag>
        </header>
        {script.description && <p className={styles.description}>{script.description}</p>}
        <ul className={styles.counts}>
          {counts.map(([count, unit]) => (
            <li key={unit}>
              <b>{script.isUncounted ? "–" : count}</b>
              {unit}
            </li>
          ))}
        </ul>
        <footer>
          {marketScriptId && (
            <button
              type="button"
              className={styles.offer}
              onClick={() => onOpenOffer(marketScriptId)}
            >
              已上架
              <Icon name="chevronRight" size={14} />
            </button>
          )}
          {script.isUnsaved && <span>有修改未同步</span>}
          {!script.isUnsaved && !marketScriptId && (
            <span>{formatDateTime(script.createdAt).slice(0, 10)}</span>
          )}
          <button type="button" className={styles.edit} onClick={onEdit}>
            <Icon name="write" size={15} />
            编辑剧本
          </button>
        </footer>
      </div>
    </article>
  );
}

function Cover({ script, title }: { script: ListedScript; title: string }) {
  // The defaults apply only to undefined. A script without an offer has its cover drawn from its
  // own id, one with an offer from the id of the offer.
  const { id, marketScriptId = id, coverImageUrl = "", genre } = script;
  return (
    <div className={styles.cover}>
      <PlainImage
        url={coverImageUrl}
        shown={{ width: 90, height: 128 }}
        fallback={<DrawnCover id={marketScriptId} title={title} genre={genre} />}
      />
    </div>
  );
}
